/*
 * Builds small rounded labels with a fixed height and a width that follows the text. The methods
 * differ in text, colours and measures, and leave the construction to BuildTag. Staging also wraps
 * its label in an object that starts inactive, and hands that object to a DeveloperModeDisplay.
 */
using Orvo.UI.Visual;

namespace Tirro.UI;

/// <summary>Builds coloured labels.</summary>
internal static class Tags
{
    private const float ChordHeight = 20;

    /// <summary>Builds the label of a chord, in the chord's colour.</summary>
    public static SceneObject Chord(string chord) =>
        BuildTag(
            ChordNames.GetPrintedName(chord), "Chord 3", "text-on-chord", Theme.ChordColour(chord), ChordHeight, 7, 26);

    /// <summary>Builds the label "New", which isn't shortened beside a long name.</summary>
    public static SceneObject New() => BuildTag(
        "New", "Overline", "coral/500", Theme.Colour("coral/100"), 16, 6,
        minWidth: Parts.Label("New", "Overline").PreferredWidth + 2 * 6);

    public static SceneObject Difficulty(string text) =>
        BuildTag(text, "Overline", "text-primary", Theme.Colour("white/default"), 16, 6);

    /// <summary>Builds the label that is shown while the application uses test servers.</summary>
    public static SceneObject Staging()
    {
        // The display and the tree must share this one object, or switching it would not affect
        // what is on screen. It ignores touches, so that it doesn't block what lies beneath.
        SceneObject warning =
            new("Warning", active: false) { Anchored.Top(16, 4), new Group { IsHitTestVisible = false } };
        return new("Staging")
        {
            RectNode.Fill(), new DeveloperModeDisplay { StagingWarning = warning },
            warning.With(BuildTag("Staging", "Overline", "white/default", Theme.Colour("surface-dark"), 16, 6)),
        };
    }

    /// <summary>
    /// The height also sets the corner radius: 20 gives 8, and 16 gives 6.4. A minWidth of 0 sets
    /// no lower bound, while Chord passes 26 to keep short names from making narrow labels.
    /// </summary>
    private static SceneObject BuildTag(
        string text, string style, string colour, Colour background, float height, float padding,
        float minWidth = 0)
    {
        // Wrapping is turned off because the height has room for one line only.
        var label = Parts.Label(text, style, colour);
        label.Wrap = false;
        return new(text)
        {
            Anchored.Middle(0, height), new LayoutElement { Min = new(minWidth, -1), Preferred = new(-1, height) },
            new RoundedImage { Radius = height * 0.4f, Colour = background },
            new HorizontalGroup { Padding = new(padding, 0), Alignment = new(0.5f, 0.5f) },
            new SizeToContent { Horizontal = Fit.Preferred }, new SceneObject("Text") { label },
        };
    }
}
