/*
 * Builds chips, which are capsules as wide as their content. Choice and Removable both start from
 * Ground and Words, set the colours, and let Chip make the row to which they add signs and text. A
 * Choice changes its look through a local function that its Toggle calls, while a Removable keeps
 * the look of a chosen chip.
 */
namespace Tirro.UI;

/// Small words with round ends, several in a row.
internal static class Chips
{
    public const float Height = 36;

    /// <summary>
    /// The ground of a Choice that is on, and of a Removable.
    /// </summary>
    private const string Chosen = "blue/700";

    /// Is on or off, with a check while it is on.
    public static SceneObject Choice(string text, bool isOn, Action<bool> changed, string? icon = null)
    {
        var look = Ground();
        var label = Words(text);
        var check = Sign("check", "white/default");
        var sign = icon is null ? null : Sign(icon, "text-secondary");
        // IsOn is set before the handlers are added, so they don't see the initial value. Show is
        // added ahead of the caller's handler.
        Toggle toggle = new() { IsOn = isOn, Mark = check, Changed = { Show, changed } };
        // Gives the chip its first look, since Ground sets no colour and Toggle has had no change
        // to report.
        Show(isOn);
        // The order of these calls is the order in the row: check, icon, text. Without an icon, an
        // empty list adds nothing.
        return Chip(text, look).With(toggle).With(check).With(sign is null ? [] : [sign]).With(Text(label));

        // The icon makes room for the check while the chip is on. The check itself is left to the
        // Toggle, as its Mark.
        void Show(bool on)
        {
            look.Colour = Looks.Colour(on ? Chosen : "surface-white");
            look.Border = on ? 0 : 1.5f;
            label.Colour = Looks.Colour(on ? "white/default" : "text-primary");
            sign?.Active = !on;
        }
    }

    /// Was chosen before; a click takes it away.
    public static SceneObject Removable(string text, Action removed)
    {
        var look = Ground();
        (look.Colour, look.Border) = (Looks.Colour(Chosen), 0);
        var label = Words(text);
        label.Colour = Looks.Colour("white/default");
        // A click calls the handler and nothing else here, so the caller must take the chip out of
        // its row.
        return Chip(text, look).With(new Button { Clicked = { removed } })
            .With(Text(label), Sign("close", "white/default", 16));
    }

    /// <summary>
    /// The width of 0 is a start value that SizeToContent replaces. A sign of 18 and a text of 60
    /// give 14 + 18 + 6 + 60 + 14 = 112.
    /// </summary>
    private static SceneObject Chip(string text, RoundedImage look) => new(text)
    {
        Place.Middle(0, Height), new LayoutElement { Preferred = new(-1, Height) },
        look, new FocusRing(), new HoverShade(),
        new HorizontalGroup { Padding = new(14, 0), Spacing = 6, Alignment = new(0, 0.5f) },
        new SizeToContent { Horizontal = Fit.Preferred },
    };

    private static RoundedImage Ground() => new()
    {
        Radius = Radii.Capsule, Border = 1.5f, BorderColour = Looks.Colour("border-default"),
    };

    private static TextLabel Words(string text) => Parts.Label(text, "Button 2", "text-primary");

    private static SceneObject Text(TextLabel label) => new("Text") { label };

    /// <summary>
    /// The preferred size repeats the size of the place, so that the row reserves the same space.
    /// </summary>
    private static SceneObject Sign(string icon, string colour, float size = 18) =>
        Parts.Icon(icon, Place.Middle(size, size), colour).With(new LayoutElement { Preferred = new(size) });
}
