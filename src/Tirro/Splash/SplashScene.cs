/*
 * Assembles the start screen once as a tree of scene objects and returns the elements that
 * TirroSplashController later reveals, fades or recolours. Build stacks the layers from back to
 * front: wood, paper, the drawing, the fader and the status text. BuildSoundboard and BuildString
 * yield parts of the drawing lazily, in the same order, and BuildSheet adds the name and the busy
 * bar, which Swing moves while it is enabled. Positions inside the drawing are units of a 412 by
 * 892 design, which At measures from its upper left corner.
 */
using Tirro.UI;

namespace Tirro.Splash;

/// <summary>Builds the splash screen: a sound hole with strings, one of which vibrates, above a sheet with the app's
/// name.</summary>
internal static class SplashScene
{
    /// <summary>
    /// The part of the design below the strings: 892 - 640 = 252 units.
    /// </summary>
    public const float SheetHeight = Height - SheetTop;

    private const float Width = 412;
    private const float Height = 892;
    private const float SheetTop = 640;
    /// <summary>
    /// Has to be even, so that the two colours still alternate where the circle closes, between
    /// tile 47 and tile 0.
    /// </summary>
    private const int TileCount = 48;
    private static readonly Vector2 HoleCentre = new(206, 372);

    /// <summary>Builds the splash screen in the design of the device's group. Called on any thread, since it is built
    /// before there is a window.</summary>
    public static SplashVariantConfig Build(string deviceId)
    {
        var isTreated = SplashExperiment.GetVariantFor(deviceId) == SplashExperiment.Variant.Treatment;
        // The strings and the panel are light, so the background has to be darker.
        var gradient = isTreated ? "streak gradient" : "tonewood";
        // Created ahead of the tree, since these elements are both placed in it and returned to
        // the caller.
        Group screen = new(), spinner = new();
        // Lies over the drawing during the whole start, so it begins transparent and takes no
        // input. A failed start tweens it to grey.
        RoundedImage fader = new() { Colour = Colour.Clear, IsHitTestVisible = false };
        TextLabel status = new()
        {
            Style = Theme.Text("Caption 1") with { Align = HorizontalAlignment.Center },
            Colour = Theme.TextColour("Caption 1"),
        };
        // The frame keeps its design size in the centre, whatever the proportions of the screen,
        // while the wood and the paper stretch to the edges.
        SceneObject middle = new("Picture") { CreateCentredRect(Width, Height) };
        // BuildSheet runs before the first part of the soundboard is built, but its object is
        // added last.
        foreach (var part in BuildSoundboard().Append(BuildSheet(spinner)))
            middle.Add(part);
        // Callers reach this object as "SplashScreen.Object".
        _ = new SceneObject("Splash")
        {
            new Canvas { Order = 1, ReferenceSize = new(Width, Height), Match = 1 }, screen,
            new SceneObject("Wood") { RectNode.Fill(), new RoundedImage { Gradient = Theme.Gradient(gradient) } },
            WoodGrain.Build(2 * Height, 42),
            new SceneObject("Paper")
            {
                new RectNode
                {
                    // Anchored to the bottom edge at full width. Its top meets the ends of the
                    // strings, at 640, when the canvas is 892 units high.
                    AnchorMin = Vector2.Zero, AnchorMax = new(1, 0), Pivot = new(0.5f, 0),
                    SizeDelta = new(0, SheetHeight),
                },
                new RoundedImage { Radius = new CornerRadius(34, 34, 0, 0), Colour = Theme.Colour("surface-page") },
            },
            middle,
            new SceneObject("Fader") { RectNode.Fill(), fader },
            // Above the fader, which covers everything else if the start fails.
            new SceneObject("Words")
            {
                CreateCentredRect(Width, Height), new SceneObject("Status") { At(Width / 2, 851, 340, 72), status },
            },
        };
        // Shown only if the start takes long.
        spinner.Object.Active = status.Object.Active = false;
        // Texts and durations keep their defaults. Startup.Begin may replace the texts in a copy
        // of the record, which still refers to these same elements.
        return new() { Fader = fader, Spinner = spinner, StatusText = status, SplashScreen = screen };
    }

    private static RectNode CreateCentredRect(float width, float height) =>
        new() { Anchor = new(0.5f, 0.5f), SizeDelta = new(width, height) };

    /// <summary>Returns the rectangle around this centre, measured from the upper left corner.</summary>
    internal static RectNode At(float x, float y, float width, float height) =>
        new() { Anchor = new(0, 1), Position = new(x, -y), SizeDelta = new(width, height) };

    /// <summary>
    /// The order matters, since later parts cover earlier ones: the hole has to follow the wooden
    /// disc, and the strings come last.
    /// </summary>
    private static IEnumerable<SceneObject> BuildSoundboard()
    {
        yield return BuildDisc("Rosewood", 162, "wood/600");
        // The two rings enclose the tiles, which reach from 142 - 9.5 = 132.5 to 151.5 units from
        // the centre.
        foreach (var radius in new[] { 158f, 131f })
        {
            yield return new("Line")
            {
                At(HoleCentre.X, HoleCentre.Y, 2 * radius, 2 * radius),
                new Ring { Thickness = 3, Colour = Theme.Colour("surface-page") },
            };
        }

        for (var i = 0; i < TileCount; i++)
        {
            // The float keeps the fraction: tiles are 7.5 degrees apart, where whole numbers would
            // give 7 for the first step.
            var angle = 360f * i / TileCount;
            var (sin, cos) = MathF.SinCos(angle * MathF.PI / 180);
            // The sine counts upwards but At counts downwards, hence the minus. Tile 12, at 90
            // degrees, sits above the hole at (206, 230), and its rotation points its long side at
            // the centre.
            var tile = At(HoleCentre.X + 142 * cos, HoleCentre.Y - 142 * sin, 19, 7);
            tile.Rotation = angle;
            yield return new("Tile")
            {
                tile, new RoundedImage { Radius = 3, Colour = Theme.Colour(i % 2 == 0 ? "coral/200" : "yellow/300") },
            };
        }

        yield return BuildDisc("Hole", 118, "wood/900");
        // The strings stand at 155, 189, 223 and 257, evenly around the hole's centre at 206. The
        // third one swings.
        for (var i = 0; i < 4; i++)
        {
            foreach (var part in BuildString(155 + 34 * i, swings: i == 2))
                yield return part;
        }
    }

    private static SceneObject BuildDisc(string name, float radius, string colour) => new(name)
    {
        At(HoleCentre.X, HoleCentre.Y, 2 * radius, 2 * radius),
        new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour(colour) },
    };

    private static IEnumerable<SceneObject> BuildString(float x, bool swings)
    {
        // Half the length of the swinging part. It exceeds the hole's radius of 118, so the string
        // is straight again only outside the hole, above 237 and below 507.
        const float reach = 135;
        var ivory = Theme.Colour("surface-page");
        // Comes first to lie beneath the string, and stays straight and unbroken even if the
        // string swings.
        yield return BuildStraightLine(x + 4, 0, SheetTop, Theme.Colour("wood/600").WithAlpha(0.35f));
        if (!swings)
        {
            yield return BuildStraightLine(x, 0, SheetTop, ivory);
            yield break;
        }

        yield return BuildStraightLine(x, 0, HoleCentre.Y - reach, ivory);
        yield return BuildStraightLine(x, HoleCentre.Y + reach, SheetTop, ivory);
        // Nothing moves here: two still curves, a faint one bent to the right and a full one to
        // the left, suggest the vibration.
        yield return SwingingLine(x, 1, ivory.WithAlpha(0.3f));
        yield return SwingingLine(x, -1, ivory);

        // Both paths begin and end around 12, the middle of their 24 units, so that they join the
        // straight pieces at the same x.
        SceneObject SwingingLine(float middle, int side, Colour colour) => new("Swinging")
        {
            At(middle, HoleCentre.Y, 2 * reach, 2 * reach),
            new Icon
            {
                Colour = colour,
                Shape = new IconShape(side < 0
                    ? "M11.86 0Q9.4 12 11.86 24H12.14Q9.7 12 12.14 0Z"
                    : "M11.86 0Q14.3 12 11.86 24H12.14Q14.6 12 12.14 0Z"),
            },
        };
    }

    /// <summary>
    /// Converts the two ends to the centre and height that At expects: 0 to 640 becomes 320 and
    /// 640.
    /// </summary>
    private static SceneObject BuildStraightLine(float x, float from, float to, Colour colour) => new("String")
    {
        At(x, (from + to) / 2, 3.4f, to - from), new RoundedImage { Colour = colour },
    };

    private static SceneObject BuildSheet(Group spinner)
    {
        // Covers the left 35% of the track. Swing animates these anchors.
        RectNode movingPart = new() { AnchorMin = Vector2.Zero, AnchorMax = new(0.35f, 1) };
        return new("Sheet")
        {
            RectNode.Fill(),
            BuildTextOutline("splash-name", "Display", 712, 160), BuildTextOutline("splash-line", "Body 1", 756, 240),
            new SceneObject("Busy")
            {
                At(Width / 2, 803, 160, 6), spinner,
                new RoundedImage { Radius = 3, Colour = Theme.Colour("bar-track") },
                new SceneObject("Part")
                {
                    movingPart, new RoundedImage { Radius = 3, Colour = Theme.Colour("action-primary") }, new Swing(),
                },
            },
        };
    }

    /// <summary>Draws a text as an outline, because the first real text would wait until all system fonts are
    /// read.</summary>
    private static SceneObject BuildTextOutline(string shape, string style, float y, float size) => new(shape)
    {
        At(Width / 2, y, size, size), new Icon { Shape = Theme.Icon(shape), Colour = Theme.TextColour(style) },
    };

    /// <summary>Moves its object to and fro in the track while the application starts.</summary>
    private sealed class Swing : Behaviour
    {
        protected override void EnableStep()
        {
            // Both anchors travel 0.65 in the same time, so the bar keeps its width: 0 to 0.35
            // becomes 0.65 to 1.
            Rect.TweenAnchorMin(new(0.65f, 0), 0.9f).Repeat(-1, LoopKind.BackAndForth).OwnedBy(this);
            Rect.TweenAnchorMax(Vector2.One, 0.9f).Repeat(-1, LoopKind.BackAndForth).OwnedBy(this);
        }

        /// <summary>
        /// The tweens repeat without end, so they have to be killed here, by the owner given above.
        /// </summary>
        protected override void DisableStep() => Stage.Running.Tweens.Kill(this);
    }
}
