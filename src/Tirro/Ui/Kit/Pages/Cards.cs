/*
 * Static factories assemble scene objects for cards and return them to the caller, keeping no
 * state between calls. Link and Hero are clickable: each hands its own background image to the
 * SimpleButtonGradient that holds the click action. Hero and Banner share BuildRings and
 * BuildIconDisc, which both measure from the card's right edge, so that rings and icon have one
 * centre. Column leaves its height to a vertical group.
 */
using Orvo.UI.Visual;

namespace Tirro.UI;

/// <summary>Builds white cards.</summary>
internal static class Cards
{
    /// <summary>
    /// Rows.Card reads this too, when it replaces the padding that Column has set.
    /// </summary>
    public const float Padding = 16;
    public const float Radius = 20;

    /// <summary>
    /// Hero prefers this height in a layout even when the caller passes its own rectangle.
    /// </summary>
    private const float HeroHeight = 150;
    private const float HeroRadius = 24;

    /// <summary>Builds a card that fills a rectangle.</summary>
    public static SceneObject Card(string name, RectNode rect) => new(name)
    {
        rect, new RoundedImage { Radius = Radius, Shadow = Theme.Elevation("1") },
    };

    /// <summary>Builds a card that opens something when it is clicked.</summary>
    public static SceneObject Link(string name, Action clicked, float height)
    {
        RoundedImage background = new() { Radius = Radius, Shadow = Theme.Elevation("1") };
        return new(name)
        {
            Anchored.Middle(372, height), new LayoutElement { Preferred = new(-1, height) }, background, new Button(),
            new FocusRing { Radius = Radius }, new HoverShade { Radius = Radius },
            new SimpleButtonGradient { Background = background, EnabledColor = Colour.White, OnClick = { clicked } },
            Parts.Icon("forward", Anchored.Right(14, 20, 20), "grey/500"),
        };
    }

    /// <summary>Builds a title and a text, vertically centred on a card.</summary>
    public static SceneObject TitleAndText(
        float left, float right, TextLabel title, TextLabel description) => new("Words")
    {
        Anchored.Inside(left, 6, right, 6),
        new VerticalGroup { Spacing = 3, Alignment = new(0, 0.5f), ForceExpand = (true, false) },
        new SceneObject(title.Text) { title }, new SceneObject(description.Text) { description },
    };

    /// <summary>Builds the large card at the top of a page, with a category, a title, a text and an icon.</summary>
    public static SceneObject Hero(
        string category, string title, string description, string icon, Action clicked, RectNode? rect = null)
    {
        var heading = Parts.Label(title, "Heading 2", "white/default");
        heading.BalancesLines = true;
        RoundedImage background = new()
        {
            Gradient = Theme.Gradient("songs gradient"), Radius = HeroRadius, Shadow = Theme.Elevation("2"),
        };
        // The right inset of 120 keeps the words clear of the icon disc, which spans 22 to 94 from
        // the right edge. The rings' centre, 58, is the disc's middle: 22 + 72 / 2. Change these
        // numbers together.
        return new(title)
        {
            rect ?? Anchored.Middle(372, HeroHeight), new LayoutElement { Preferred = new(-1, HeroHeight) },
            background, new Button(),
            new FocusRing { Radius = HeroRadius }, new HoverShade { Radius = HeroRadius },
            new SimpleButtonGradient { Background = background, EnabledColor = Colour.White, OnClick = { clicked } },
            BuildRings(58, 120, 0.16f), BuildIconDisc(icon, 22, 72),
            new SceneObject("Words")
            {
                Anchored.Inside(20, 16, 120, 0), new VerticalGroup { ForceExpand = (true, false) },
                new SceneObject("About")
                {
                    new LayoutElement { Preferred = new(-1, 22) }, Parts.Label(category, "Overline", "white/default"),
                },
                new SceneObject("Title") { heading },
                new SceneObject("More") { Parts.Label(description, "Caption 1", "white/default") },
            },
        };
    }

    /// <summary>Builds a card with a gradient, and rings around an icon on the right.</summary>
    public static SceneObject Banner(string name, float height, string icon, float iconDiscSize, float iconDiscRight)
    {
        // The distance from the right edge to the disc's centre. A disc of 80 placed 20 from the
        // edge gives 60, and its rings get a size of 80 * 1.45 = 116.
        var middle = iconDiscRight + iconDiscSize / 2;
        return new(name)
        {
            new LayoutElement { Preferred = new(-1, height) },
            new RoundedImage
            {
                Gradient = Theme.Gradient("streak gradient"), Radius = HeroRadius, Shadow = Theme.Elevation("2"),
            },
            BuildRings(middle, iconDiscSize * 1.45f, 0.25f), BuildIconDisc(icon, iconDiscRight, iconDiscSize),
        };
    }

    /// <summary>Builds a card whose height fits its content.</summary>
    public static SceneObject Column(string name, float spacing, params IEnumerable<SceneObject> content) =>
        new SceneObject(name)
        {
            new RoundedImage { Radius = Radius, Shadow = Theme.Elevation("1") },
            new VerticalGroup { Padding = new(Padding), Spacing = spacing, ForceExpand = (true, false) },
        }.With(content);

    /// <summary>
    /// The rings hang on an object of zero size, so the distance from the right is that of their
    /// centre. The mask cuts them off at the card's rounded corners, so its radius must match the
    /// backgrounds of Hero and Banner.
    /// </summary>
    private static SceneObject BuildRings(float right, float size, float alpha) => new("Ornament")
    {
        RectNode.Fill(), new Mask { Radius = HeroRadius },
        new SceneObject("Rings") { Anchored.Right(right, 0, 0) }.With(Parts.Rosette(
            0, 0, size, alpha, (1, 0.022f), (0.87f, 0.05f), (0.715f, 0.021f), (0.59f, 0.05f), (0.43f, 0.021f))),
    };

    /// <summary>
    /// The capsule radius turns the square into a circle. The icon takes 53% of it, about 38 on a
    /// disc of 72.
    /// </summary>
    private static SceneObject BuildIconDisc(string icon, float right, float size) => new("Sign")
    {
        Anchored.Right(right, size, size),
        new RoundedImage { Radius = CornerRadius.Capsule, Shadow = Theme.Elevation("2") },
        Parts.Icon(icon, Anchored.Middle(size * 0.53f, size * 0.53f), "action-primary"),
    };
}
