/*
 * Shows one text case per box, so that faults in markup, fonts, wrapping or fitting can be seen at
 * a glance. Build stacks the boxes from the top and puts a grid of all pairs of alignments below
 * them. Box gives each label the same colour, width and backdrop, so only the settings under test
 * differ.
 */
using static Gallery.Parts;

namespace Gallery;

/// <summary>Styles, tags, alignments and overflow of texts.</summary>
public static class TextScene
{
    /// <summary>
    /// Includes an unknown tag and a single less-than sign, to show what becomes of text that only
    /// looks like markup.
    /// </summary>
    private const string Tags =
        "Plain, <b>bold</b>, <i>slanted</i>, <color=#BF4325>coloured</color>, C<sup>7</sup>, B♭ F♯ G♮, " +
        "<font=\"Light\">light</font>, <mspace=1em>apart</mspace>, <unknown> and 2 < 3.\n" +
        "<align=left><pos=10>-<indent=30>A point whose second line stands where the first one begins, below the text " +
        "and not below the dash.</indent></align>\n<pos=0>I<pos=20%>IV<pos=40%>V";

    private const string Long = "The quick strummer plays a lazy song while the kettle hums along in C.";

    private const string Others = "Other letters: Ελλάδα, Дніпро, Łódź, Việt Nam, 日本, שלום 12 טוב, مرحبا بكم";

    /// <summary>
    /// Repeats the same signs in six weights. The font tags aren't closed; each one takes over from
    /// the one before.
    /// </summary>
    private const string Signs =
        "<font=Thin>B♭ F♯ G♮ <font=Light>B♭ F♯ G♮ <font=Regular>B♭ F♯ G♮\n" +
        "<font=Medium>B♭ F♯ G♮ <font=SemiBold>B♭ F♯ G♮ <font=Bold>B♭ F♯ G♮";

    /// <summary>
    /// The boxes leave a gap of 10: the first ends at 20 + 142 = 162, the next starts at 172. In
    /// the grid, the numeric values of the two enums choose column and row, so values 1 and 2 give
    /// x = 82 and y = 694.
    /// </summary>
    public static SceneObject Build() => new SceneObject("Text")
    {
        new Canvas(), new RoundedImage { Colour = Theme.Colour("surface-page") },
        Box(20, 142, new() { Text = Tags, Style = new(16, LineHeight: 23) }),
        Box(172, 80, new() { Text = Signs, Style = new(28, LineHeight: 40) }),
        Box(262, 48, new() { Text = Long + Long, Style = new(16), OverflowMode = TextOverflow.Ellipsis }),
        Box(320, 30, new() { Text = Long, Style = new(16), Wrap = false, OverflowMode = TextOverflow.Ellipsis }),
        Box(360, 48, new() { Text = Long, Style = new(28), MinSize = 8 }),
        Box(418, 48, new() { Text = Long, Style = new(16, Align: HorizontalAlignment.Justified) }),
        Box(476, 48, new() { Text = Others, Style = new(16) }),
    }.With(Enum.GetValues<HorizontalAlignment>().SelectMany(h => Enum.GetValues<VerticalAlignment>().Select(v =>
        new SceneObject($"{h} {v}")
        {
            At(20 + (int)h * 62, 606 + (int)v * 44, 58, 40), new RoundedImage { Radius = 8 },
            new TextLabel { Text = "Gp", Align = h, VerticalAlign = v, Colour = Theme.Colour("text-primary") },
        })));

    /// <summary>
    /// Sets the colour on the label it is given, so each call needs a label of its own.
    /// </summary>
    private static SceneObject Box(float y, float height, TextLabel label)
    {
        label.Colour = Theme.Colour("text-primary");
        return new("Box") { At(20, y, 372, height), new RoundedImage { Radius = 8 }, label };
    }
}
