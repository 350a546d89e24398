using Tirro.UI;

namespace Tirro.Practice;

/// <summary>Builds the buttons of the chord library.</summary>
internal static class ChordSelectionButtons
{
    private const float Radius = 12;
    private const float IconSize = 18;

    /// <summary>Builds the button of a root, which has the chord's colour while it is selected.</summary>
    public static ChordSelectionButton BuildRoot(IReadOnlyList<string> names, Action clicked)
    {
        // The sharp is written first, whichever name is selected.
        var label = BuildLabel(
            string.Join(' ',
                names.OrderByDescending(static name => name.EndsWith('#')).Select(ChordNames.GetPrintedName)),
            names.Count > 1 ? "Chord 3" : "Chord 2");
        RoundedImage selectedBackground = new()
        {
            Radius = Radius, Colour = Theme.ChordColour(names[0]), Border = 2,
            BorderColour = Theme.Colour("text-primary"),
        };
        return BuildButton(
            names[0], new() { Radius = Radius, Shadow = Theme.Elevation("1") }, selectedBackground, label, clicked,
            "text-on-chord", names);
    }

    /// <summary>Builds the button of a kind of chords, as wide as its name.</summary>
    public static ChordSelectionButton BuildKind(string name, Action clicked, string? icon = null)
    {
        var label = BuildLabel(name, "Button 2");
        RoundedImage background = new()
        {
            Radius = CornerRadius.Capsule, Border = 1.5f, BorderColour = Theme.Colour("border-default"),
        };
        RoundedImage selectedBackground = new() { Radius = CornerRadius.Capsule, Colour = Theme.Colour("blue/700") };
        var button = BuildButton(name, background, selectedBackground, label, clicked, "white/default", icon: icon);
        var width = label.PreferredWidth + 30 + (icon is null ? 0 : IconSize + 4);
        button.Object.Add(new LayoutElement { Preferred = new(width, Chips.Height) });
        return button;
    }

    /// <summary>Builds a chord's row in the list, which scrolls into view when it is selected.</summary>
    public static ChordSelectionButton BuildRow(string chord, Action clicked)
    {
        var button = BuildButton(
            chord, new() { Radius = Radius }, new() { Radius = Radius, Colour = Theme.Colour("blue/700") },
            BuildLabel(ChordNames.GetPrintedName(chord), "Title 2"), clicked, "white/default");
        button.Object.Add(new LayoutElement { Preferred = new(-1, 44) });
        button.Object.Add(new ScrollIntoView { Enabled = false, Margin = 8 });
        return button;
    }

    private static ChordSelectionButton BuildButton(
        string name, RoundedImage background, RoundedImage selectedBackground, TextLabel label, Action clicked,
        string chosenText, IReadOnlyList<string>? names = null, string? icon = null)
    {
        Group selected = new() { Alpha = 0, IsHitTestVisible = false };
        ChordSelectionButton button = new()
        {
            Selected = selected, ChordText = label, TextColour = label.Colour,
            SelectedTextColour = Theme.Colour(chosenText), Chord = name, Chords = names ?? [],
        };
        // The parts refer to the object that contains them, so no variable has to keep it.
        _ = new SceneObject(name)
        {
            background, button, new Button { Clicked = { clicked } }, new FocusRing { Radius = background.Radius },
            new HoverShade { Radius = background.Radius },
            Sign("text-secondary"), new SceneObject("Chosen") { selected, selectedBackground, Sign(chosenText) },
            new SceneObject("Text") { Anchored.Inside(icon is null ? 0 : IconSize + 4, 0, 0, 0), label },
        };
        return button;

        SceneObject Sign(string colour) => icon is null ? new("Sign", active: false) : new("Sign")
        {
            Anchored.Left(14, IconSize, IconSize), new Icon { Shape = Theme.Icon(icon), Colour = Theme.Colour(colour) },
        };
    }

    private static TextLabel BuildLabel(string text, string style) =>
        Parts.Label(text, style, "text-primary", HorizontalAlignment.Center, VerticalAlignment.Middle);
}
