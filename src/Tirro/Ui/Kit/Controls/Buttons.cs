using Orvo.UI.Visual;

namespace Tirro.UI;

/// <summary>Builds the application's buttons. Each screen has one primary button.</summary>
internal static class Buttons
{
    public const float Height = 52;

    /// <summary>The height of a button on a card.</summary>
    public const float CardHeight = 44;

    public const float IconSize = 44;
    public const float RoundSize = 48;

    private const float LinkPadding = 10;

    private const float SideMargin = 12;
    private const string White = "surface-white";

    private static readonly Lazy<Gradient> PrimaryGradient = new(static () => WithHighlight(Theme.Gradient("action gradient")));

    /// <summary>Builds the main button of a screen. Enter presses it, unless it is on a card or another control has the
    /// focus.</summary>
    public static SceneObject Primary(string text, Action clicked, RectNode? place = null, string? icon = null)
    {
        var button = Titled(text, icon, StyleFor(place), "text-on-action", clicked, place, White);
        if (button.Get<RoundedImage>() is { } ground)
        {
            ground.Gradient = PrimaryGradient.Value;
            ground.Shadow = Theme.Elevation("action");
        }
        return IsOnCard(place) ? button : button.With(new Shortcut());
    }

    /// <summary>Builds a white button with a border, for the second choice.</summary>
    public static SceneObject Secondary(string text, Action clicked, RectNode? place = null, string? icon = null)
    {
        var button = Titled(text, icon, StyleFor(place), "text-primary", clicked, place, White);
        if (button.Get<RoundedImage>() is { } ground)
        {
            ground.Border = 1.5f;
            ground.BorderColour = Theme.Colour("border-default");
        }
        return button;
    }

    /// <summary>Builds a button without a background, for actions that are rarely needed.</summary>
    public static SceneObject Tertiary(string text, Action clicked, RectNode? place = null, string? icon = null) =>
        Titled(text, icon, "Button 2", "text-link", clicked, place);

    /// <summary>Builds a link at the end of a line. It is as wide as its text.</summary>
    public static SceneObject Link(string text, Action clicked, RectNode? place = null, string? icon = null)
    {
        var link = Tertiary(text, clicked, place ?? Anchored.Right(0, 120, 32), icon);
        var rect = link.Rect;
        if (text.Length > 0 && rect.AnchorMin == rect.AnchorMax)
        {
            rect.Width = Parts.Label(text, "Button 2").PreferredWidth + (icon is null ? 0 : 28) + 2 * LinkPadding;
            rect.Position += new Vector2(LinkPadding, 0);
        }
        else
        {
            link.Find("Title")?.Get<HorizontalGroup>()?.Alignment = new(1, 0.5f);
        }

        return link;
    }

    public static SceneObject Icon(
        string icon, Action clicked, RectNode? place = null, string colour = "text-secondary", float size = 24) =>
        Pressable(icon, clicked, place ?? Anchored.Middle(IconSize, IconSize))
            .With(Parts.Icon(icon, Anchored.Middle(size, size), colour));

    /// <summary>Builds the button that leaves the page. Toasts are shown below it, so that it stays usable.</summary>
    public static SceneObject Back(
        Action clicked, RectNode? place = null, string icon = "back", string colour = "text-primary") =>
        Icon(icon, clicked, place ?? Anchored.At(8, 8, IconSize, IconSize), colour).With(new PageHeader());

    /// <summary>Builds an icon on a round background.</summary>
    /// <param name="sign">The size of the icon.</param>
    public static SceneObject Round(
        string icon, Action clicked, RectNode? place = null, string colour = "text-primary", string ground = White,
        float sign = 22)
    {
        var button = Pressable(icon, clicked, place ?? Anchored.Middle(RoundSize, RoundSize), ground);
        if (ground == White)
            button.Get<RoundedImage>()?.Shadow = Theme.Elevation("1");
        return button.With(Parts.Icon(icon, Anchored.Middle(sign, sign), colour));
    }

    private static bool IsOnCard(RectNode? place) => place?.SizeDelta.Y <= CardHeight;

    private static string StyleFor(RectNode? place) => IsOnCard(place) ? "Button 2" : "Button 1";

    private static SceneObject Titled(
        string text, string? icon, string style, string colour, Action clicked, RectNode? place,
        string ground = "transparent")
    {
        var button = Pressable(text, clicked, place ?? Anchored.Middle(372, Height), ground);
        var label = Parts.Label(text, style, colour, vertical: VerticalAlignment.Middle);
        // The text may contain the learner's input.
        label.Wrap = false;
        label.OverflowMode = TextOverflow.Ellipsis;
        label.WithTags = false;
        if (button.Get<SimpleButton>() is { } pushed)
        {
            pushed.Label = label;
            pushed.ControlTextColor = true;
            pushed.EnabledTextColor = label.Colour;
        }
        SceneObject title = new("Title")
        {
            ground == "transparent" ? RectNode.Fill() : Anchored.Inside(SideMargin, 0, SideMargin, 0),
            new HorizontalGroup { Alignment = new(0.5f, 0.5f), Spacing = 8 },
        };
        if (icon is not null)
            title.Add(Parts.Icon(icon, Anchored.Middle(20, 20), colour).With(new LayoutElement { Preferred = new(20) }));
        title.Add(new SceneObject("Text") { label });
        return button.With(title);
    }

    private static SceneObject Pressable(string name, Action clicked, RectNode place, string ground = "transparent")
    {
        RoundedImage look = new() { Colour = Theme.Colour(ground), Radius = CornerRadius.Capsule };
        SceneObject button = new(name)
        {
            place, new LayoutElement { Preferred = place.SizeDelta }, look, new Button(), new FocusRing(),
        };
        if (ground == "transparent")
            button.Add(new SimpleButton { OnClick = { clicked } });
        else
            button.Add(new SimpleButtonGradient { Background = look, EnabledColor = look.Colour, OnClick = { clicked } });
        return button.With(new HoverShade());
    }

    /// <summary>Adds a highlight along the upper edge.</summary>
    private static Gradient WithHighlight(Gradient gradient)
    {
        const float edge = 1 / Height;
        var first = gradient.Stops[0].Colour;
        var bright = Colour.Lerp(first, Colour.White, 0.22f);
        return new(gradient.Angle, [new(0, bright), new(edge, bright), new(edge, first), .. gradient.Stops.Skip(1)]);
    }
}
