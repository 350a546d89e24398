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
        var look = Background();
        var label = Label(text);
        var check = Sign("check", "white/default");
        var sign = icon is null ? null : Sign(icon, "text-secondary");
        Toggle toggle = new() { IsOn = isOn, Mark = check, Changed = { Show, changed } };
        Show(isOn);
        return Chip(text, look).With(toggle).With(check).With(sign is null ? [] : [sign]).With(Text(label));

        void Show(bool on)
        {
            look.Colour = Theme.Colour(on ? SelectedColour : "surface-white");
            look.Border = on ? 0 : 1.5f;
            label.Colour = Theme.Colour(on ? "white/default" : "text-primary");
            sign?.Active = !on;
        }
    }

    /// <summary>Builds a chip that is removed by a click.</summary>
    public static SceneObject Removable(string text, Action removed)
    {
        var look = Background();
        look.Colour = Theme.Colour(SelectedColour);
        look.Border = 0;
        var label = Label(text);
        label.Colour = Theme.Colour("white/default");
        return Chip(text, look).With(new Button { Clicked = { removed } })
            .With(Text(label), Sign("close", "white/default", 16));
    }

    /// <summary>Arranges chips in rows of a width. Each comes with its text, from which its width is
    /// calculated.</summary>
    public static IEnumerable<SceneObject> Rows(float width, IEnumerable<(string Text, SceneObject Chip)> chips)
    {
        SceneObject? row = null;
        var left = 0f;
        foreach (var (text, chip) in chips)
        {
            var needed = Label(text).PreferredWidth + 2 * Padding + Gap;
            if (row is null || needed > left)
            {
                if (row is not null)
                    yield return row;
                row = new("Chips")
                {
                    new LayoutElement { Preferred = new(-1, Height) }, new HorizontalGroup { Spacing = Gap },
                };
                // Leaves space for two check marks.
                left = width + Gap - 2 * (IconSize + IconGap);
            }

            row.Add(chip);
            left -= needed;
        }

        if (row is not null)
            yield return row;
    }

    private static SceneObject Chip(string text, RoundedImage look) => new(text)
    {
        Anchored.Middle(0, Height), new LayoutElement { Preferred = new(-1, Height) },
        look, new FocusRing(), new HoverShade(),
        new HorizontalGroup { Padding = new(Padding, 0), Spacing = IconGap, Alignment = new(0, 0.5f) },
        new SizeToContent { Horizontal = Fit.Preferred },
    };

    private static RoundedImage Background() => new()
    {
        Radius = CornerRadius.Capsule, Border = 1.5f, BorderColour = Theme.Colour("border-default"),
    };

    private static TextLabel Label(string text)
    {
        var words = Parts.Label(text, "Button 2", "text-primary");
        words.Wrap = false;
        return words;
    }

    private static SceneObject Text(TextLabel label) => new("Text") { label };

    private static SceneObject Sign(string icon, string colour, float size = IconSize) =>
        Parts.Icon(icon, Anchored.Middle(size, size), colour).With(new LayoutElement { Preferred = new(size) });
}
