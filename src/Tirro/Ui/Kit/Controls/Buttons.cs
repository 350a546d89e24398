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
    private const float IconWidthWithGap = 28;

    private const float SideMargin = 12;
    private const string White = "surface-white";

    private static readonly Lazy<Gradient> PrimaryGradient = new(
        static () => WithHighlight(Theme.Gradient("action gradient")));

    /// <summary>Builds the main button of a screen. Enter presses it, unless it is on a card or another control has the
    /// focus.</summary>
    public static SceneObject Primary(string text, Action clicked, RectNode? rect = null, string? icon = null)
    {
        var button = BuildTitledButton(text, icon, StyleFor(rect), "text-on-action", clicked, rect, White);
        if (button.Get<RoundedImage>() is { } background)
        {
            background.Gradient = PrimaryGradient.Value;
            background.Shadow = Theme.Elevation("action");
        }
        return IsOnCard(rect) ? button : button.With(new Shortcut());
    }

    /// <summary>Builds a white button with a border, for the second choice.</summary>
    public static SceneObject Secondary(string text, Action clicked, RectNode? rect = null, string? icon = null)
    {
        var button = BuildTitledButton(text, icon, StyleFor(rect), "text-primary", clicked, rect, White);
        if (button.Get<RoundedImage>() is { } background)
        {
            background.Border = 1.5f;
            background.BorderColour = Theme.Colour("border-default");
        }
        return button;
    }

    /// <summary>Builds a button without a background, for actions that are rarely needed.</summary>
    public static SceneObject Tertiary(string text, Action clicked, RectNode? rect = null, string? icon = null) =>
        BuildTitledButton(text, icon, "Button 2", "text-link", clicked, rect);

    /// <summary>Builds a link at the end of a line. It is as wide as its text.</summary>
    public static SceneObject Link(string text, Action clicked, RectNode? rect = null, string? icon = null)
    {
        var link = Tertiary(text, clicked, rect ?? Anchored.Right(0, 120, 32), icon);
        var linkRect = link.Rect;
        if (text.Length > 0 && linkRect.AnchorMin == linkRect.AnchorMax)
        {
            linkRect.Width = Parts.Label(text, "Button 2").PreferredWidth
                + (icon is null ? 0 : IconWidthWithGap) + 2 * LinkPadding;
            linkRect.Position += new Vector2(LinkPadding, 0);
        }
        else
        {
            link.Find("Title")?.Get<HorizontalGroup>()?.Alignment = new(1, 0.5f);
        }

        return link;
    }

    public static SceneObject Icon(
        string icon, Action clicked, RectNode? rect = null, string colour = "text-secondary", float size = 24) =>
        BuildEmptyButton(icon, clicked, rect ?? Anchored.Middle(IconSize, IconSize))
            .With(Parts.Icon(icon, Anchored.Middle(size, size), colour));

    /// <summary>Builds the button that leaves the page. Toasts are shown below it, so that it stays usable.</summary>
    public static SceneObject Back(
        Action clicked, RectNode? rect = null, string icon = "back", string colour = "text-primary") =>
        Icon(icon, clicked, rect ?? Anchored.TopLeft(8, 8, IconSize, IconSize), colour).With(new PageHeader());

    /// <summary>Builds a button with an icon on a round background.</summary>
    public static SceneObject Round(
        string icon, Action clicked, RectNode? rect = null, string colour = "text-primary", string background = White,
        float iconSize = 22)
    {
        var button = BuildEmptyButton(icon, clicked, rect ?? Anchored.Middle(RoundSize, RoundSize), background);
        if (background == White)
            button.Get<RoundedImage>()?.Shadow = Theme.Elevation("1");
        return button.With(Parts.Icon(icon, Anchored.Middle(iconSize, iconSize), colour));
    }

    /// <summary>Whether a button is low enough for a card, where texts are smaller.</summary>
    private static bool IsOnCard(RectNode? rect) => rect?.SizeDelta.Y <= CardHeight;

    private static string StyleFor(RectNode? rect) => IsOnCard(rect) ? "Button 2" : "Button 1";

    private static SceneObject BuildTitledButton(
        string text, string? icon, string style, string colour, Action clicked, RectNode? rect,
        string background = "transparent")
    {
        var button = BuildEmptyButton(text, clicked, rect ?? Anchored.Middle(372, Height), background);
        var label = Parts.Label(text, style, colour, vertical: VerticalAlignment.Middle);
        // The text may contain the learner's input.
        label.Wrap = false;
        label.OverflowMode = TextOverflow.Ellipsis;
        label.WithTags = false;
        if (button.Get<SimpleButton>() is { } simpleButton)
        {
            simpleButton.Label = label;
            simpleButton.ControlTextColor = true;
            simpleButton.EnabledTextColor = label.Colour;
        }
        SceneObject title = new("Title")
        {
            background == "transparent" ? RectNode.Fill() : Anchored.Inside(SideMargin, 0, SideMargin, 0),
            new HorizontalGroup { Alignment = new(0.5f, 0.5f), Spacing = 8 },
        };
        if (icon is not null)
        {
            title.Add(
                Parts.Icon(icon, Anchored.Middle(20, 20), colour).With(new LayoutElement { Preferred = new(20) }));
        }

        title.Add(new SceneObject("Text") { label });
        return button.With(title);
    }

    private static SceneObject BuildEmptyButton(
        string name, Action clicked, RectNode rect, string background = "transparent")
    {
        RoundedImage image = new() { Colour = Theme.Colour(background), Radius = CornerRadius.Capsule };
        SceneObject button = new(name)
        {
            rect, new LayoutElement { Preferred = rect.SizeDelta }, image, new Button(), new FocusRing(),
        };
        if (background == "transparent")
        {
            button.Add(new SimpleButton { OnClick = { clicked } });
        }
        else
        {
            button.Add(
                new SimpleButtonGradient { Background = image, EnabledColor = image.Colour, OnClick = { clicked } });
        }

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
