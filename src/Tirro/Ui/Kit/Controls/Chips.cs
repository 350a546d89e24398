/*
 * Builds rounded buttons that are as wide as their contents, and arranges them in rows. Choice and
 * Removable put their chips together from the same private parts, but a choice recolours itself on
 * each change, while a removable chip keeps the selected look. Rows takes finished chips and
 * measures only the texts that come with them, so each text must be the one its chip was built
 * with.
 */
namespace Tirro.UI;

/// <summary>Small rounded buttons for rows of options.</summary>
internal static class Chips
{
    public const float Height = 36;

    private const float Padding = 14;
    private const float Gap = 8;
    private const float IconSize = 18;
    private const float IconGap = 6;
    private const string SelectedColour = "blue/700";

    /// <summary>Builds a chip that is on or off, with a check mark while it is on.</summary>
    public static SceneObject Choice(string text, bool isOn, Action<bool> changed, string? icon = null)
    {
        var background = BuildBackground();
        var label = BuildLabel(text);
        var check = BuildSmallIcon("check", "white/default");
        var iconObject = icon is null ? null : BuildSmallIcon(icon, "text-secondary");
        Toggle toggle = new() { IsOn = isOn, Mark = check, Changed = { Show, changed } };
        // IsOn is set before the handlers are added, so this call gives the chip its first look.
        Show(isOn);
        return BuildChip(text, background).With(toggle).With(check).With(iconObject is null ? [] : [iconObject])
            .With(BuildText(label));

        void Show(bool on)
        {
            background.Colour = Theme.Colour(on ? SelectedColour : "surface-white");
            background.Border = on ? 0 : 1.5f;
            label.Colour = Theme.Colour(on ? "white/default" : "text-primary");
            // The icon makes room for the check mark, which has the same size.
            iconObject?.Active = !on;
        }
    }

    /// <summary>Builds a chip that is removed by a click.</summary>
    public static SceneObject Removable(string text, Action removed)
    {
        var background = BuildBackground();
        background.Colour = Theme.Colour(SelectedColour);
        background.Border = 0;
        var label = BuildLabel(text);
        label.Colour = Theme.Colour("white/default");
        return BuildChip(text, background).With(new Button { Clicked = { removed } })
            .With(BuildText(label), BuildSmallIcon("close", "white/default", 16));
    }

    /// <summary>Arranges chips in rows of a width. Each comes with its text, from which its width is
    /// calculated.</summary>
    public static IEnumerable<SceneObject> Rows(float width, IEnumerable<(string Text, SceneObject Chip)> chips)
    {
        SceneObject? row = null;
        var remainingWidth = 0f;
        foreach (var (text, chip) in chips)
        {
            // A text 50 wide needs 50 + 2 * 14 + 8 = 86, with the gap after the chip. A width of
            // 300 leaves 300 + 8 - 48 = 260, enough for three such chips; the added gap makes up
            // for the one counted after the last chip.
            var needed = BuildLabel(text).PreferredWidth + 2 * Padding + Gap;
            // A chip wider than a whole row still gets a row, as the check comes before the chip
            // is added.
            if (row is null || needed > remainingWidth)
            {
                // A row is returned only when the next chip no longer fits, so the last one is
                // left for the end.
                if (row is not null)
                    yield return row;
                row = new("Chips")
                {
                    new LayoutElement { Preferred = new(-1, Height) }, new HorizontalGroup { Spacing = Gap },
                };
                // Leaves space for two check marks.
                remainingWidth = width + Gap - 2 * (IconSize + IconGap);
            }

            row.Add(chip);
            remainingWidth -= needed;
        }

        // Without chips there is no row to return.
        if (row is not null)
            yield return row;
    }

    /// <summary>
    /// Only the height is fixed here; the width comes from SizeToContent.
    /// </summary>
    private static SceneObject BuildChip(string text, RoundedImage background) => new(text)
    {
        Anchored.Middle(0, Height), new LayoutElement { Preferred = new(-1, Height) },
        background, new FocusRing(), new HoverShade(),
        new HorizontalGroup { Padding = new(Padding, 0), Spacing = IconGap, Alignment = new(0, 0.5f) },
        new SizeToContent { Horizontal = Fit.Preferred },
    };

    private static RoundedImage BuildBackground() => new()
    {
        Radius = CornerRadius.Capsule, Border = 1.5f, BorderColour = Theme.Colour("border-default"),
    };

    /// <summary>
    /// The text stays on one line, and Rows measures it with the same style that the chip shows.
    /// </summary>
    private static TextLabel BuildLabel(string text)
    {
        var label = Parts.Label(text, "Button 2", "text-primary");
        label.Wrap = false;
        return label;
    }

    private static SceneObject BuildText(TextLabel label) => new("Text") { label };

    private static SceneObject BuildSmallIcon(string icon, string colour, float size = IconSize) =>
        Parts.Icon(icon, Anchored.Middle(size, size), colour).With(new LayoutElement { Preferred = new(size) });
}
