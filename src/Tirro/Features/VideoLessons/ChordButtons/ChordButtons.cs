using Orvo.UI.Visual;
using Tirro.UI;

namespace Tirro.VideoLessons;

/// <summary>Builds the buttons for chords, and the switch for extended chords.</summary>
internal static class ChordButtons
{
    private const float Radius = 14;
    private const float Width = 68;
    private const float Height = 48;
    private const float Spacing = 8;

    /// <summary>Builds rows of buttons that fill the width of their parent.</summary>
    public static TirroChordButtonHandler Build(Action<string?> onChosen)
    {
        SceneObject grid = new("Chord buttons")
        {
            new GridGroup { CellSize = new(Width, Height), Spacing = new(Spacing) },
        };
        TirroChordButtonHandler handler =
            new() { ButtonPrefab = BuildButton, Grid = grid, ChordSelected = { onChosen } };
        grid.Add(handler);
        return handler;
    }

    /// <summary>Returns the height of all rows of buttons within a width.</summary>
    public static float GetHeight(int count, float width)
    {
        var columns = Math.Max(1, (int)((width + Spacing) / (Width + Spacing)));
        return Math.Max(0, (count + columns - 1) / columns * (Height + Spacing) - Spacing);
    }

    /// <summary>Builds the settings row of the switch for extended chords.</summary>
    public static SceneObject BuildExtendedChordsSwitch(IMutableObservable<string?> preference)
    {
        PreferExtendedChords? prefer = null;
        var row = Rows.Switch(
            "chord-grid", "Richer chords", () => PreferExtendedChords.IsPreferred(preference.Value),
            isOn => prefer?.SetExtendedChordPreference(isOn));
        if (row.GetBelow<ToggleButton>(withInactive: true) is { } toggle)
        {
            prefer = new() { Toggle = toggle, Model = preference };
            row.Add(prefer);
        }

        return row;
    }

    private static SceneObject BuildButton()
    {
        var label = Parts.Label("", "Chord 2", null, HorizontalAlignment.Center, VerticalAlignment.Middle);
        RoundedImage background = new() { Radius = Radius };
        // Dark on the page in portrait, white above the video on a wide screen.
        var border = new SceneObject("Chosen", active: false) { RectNode.Fill(-3) }.With(
            BuildFrame("text-primary").With(new DisableOnLandscape()),
            BuildFrame("white/default").With(new DisableOnPortrait()));
        TirroChordButton button = new() { Text = label, Image = background, Border = border };
        return new("Chord")
        {
            background, button, new Button { Clicked = { button.OnClicked } }, new FocusRing { Radius = Radius },
            new HoverShade { Radius = Radius }, border, new SceneObject("Name") { label },
        };
    }

    private static SceneObject BuildFrame(string colour) => new("Frame")
    {
        RectNode.Fill(), new RoundedImage
        {
            Radius = Radius + 3, Colour = Colour.Clear, Border = 2, BorderColour = Theme.Colour(colour),
        },
    };
}
