/*
 * Gathers small displays on one page and gives each a control or a start action that drives it.
 * Every helper builds one display and keeps its state, such as a click counter, in variables
 * captured by the callbacks. Components that steer a graphic receive the same instance that is
 * placed in the tree, since a second one would be changed without being seen. Content that needs a
 * running scene, the bars and the line, is drawn from a StartAction.
 */
using Orvo.UI.Visual;
using static Gallery.Parts;

namespace Gallery;

/// <summary>Small displays of values and progress: a badge, bars, a meter, a line and a spinner.</summary>
public static class DisplaysScene
{
    public static SceneObject Build()
    {
        // Made into an array at once, because the meter and the visible segments must hold the
        // same groups; a lazy query would create new ones for each pass. The slider's part is
        // multiplied by 10, so 0.5 sets the meter to 5.
        Group[] segments = [.. Enumerable.Range(0, 11).Select(static _ => new Group())];
        DiscreteMeter meter = new() { ActiveMeterSegments = segments };
        return new("Displays")
        {
            new Canvas(), PageFrame.Background(), PageFrame.TitleBar("Displays"),
            Text("A count that moves with each click", "Caption 1", 20, 76), Counted(),
            Text("Something takes time, if it takes longer than half a second", "Caption 1", 20, 176, width: 372),
            Waiting(), Text("Bars, from nothing", "Caption 1", 20, 296), Chart(),
            Text("A meter", "Caption 1", 20, 490),
            new SceneObject("Meter") { At(20, 516, 372, 24), new HorizontalGroup { Spacing = 6 }, meter }
                .With(segments.Select(Segment)),
            Sliders.Build(0, part => meter.CurrentValue = 10 * part, At(20, 552, 372, Sliders.Height)),
            Text("A line through the square", "Caption 1", 20, 612), Graph(),
            Text("A colour for each click", "Caption 1", 220, 612), Coloured(),
        };
    }

    private static SceneObject Counted()
    {
        var count = 0;
        TextLabel title = Tirro.UI.Parts.Label(
            "", "Caption 2", "white/default", HorizontalAlignment.Center, VerticalAlignment.Middle);
        RoundedImage ground = new() { Radius = CornerRadius.Capsule, Colour = Theme.Colour("action-primary") };
        Badge badge = new() { Background = ground, TitleLabel = title };
        // Starts inactive, so no badge is seen before the first count.
        SceneObject shown = new("Badge", active: false)
        {
            Anchored.Middle(22, 22), ground, badge, new SceneObject("Title") { title },
        };
        // Count needs the button's corners, and the button needs Count as its callback. The
        // variable is therefore declared first and filled before any click can run.
        SceneObject button = null!;
        button = Buttons.Round("mail", Count, At(40, 104, 48, 48));
        return button.With(shown);

        void Count()
        {
            badge.Title = $"{++count}";
            var corners = button.Rect.WorldCorners();
            // The remainder walks the badge round the corners: with four of them, clicks 1 to 5
            // use corners 1, 2, 3, 0 and 1.
            badge.Set(corners[count % corners.Length]);
        }
    }

    private static SceneObject Waiting()
    {
        // GetOrAdd in the two callbacks finds the Spinner added here, so Wait and Done act on one
        // component. Wait passes 0.5, the half second that the caption speaks of.
        SceneObject spinner = new("Spinner") { At(260, 212, 40, 40), Sign(), new Spinner() };
        return new("Waiting")
        {
            RectNode.Fill(), spinner,
            Buttons.Secondary("Wait", () => spinner.GetOrAdd<Spinner>().Show(0.5f), At(20, 208, 100, 48)),
            Buttons.Secondary("Done", () => spinner.GetOrAdd<Spinner>().Hide(), At(130, 208, 100, 48)),
            new SceneObject("On") { At(310, 216, 32, 32), Sign(), new Spin { SpinSpeed = 4 } },
            new SceneObject("Back") { At(350, 216, 32, 32), Sign(), new Spin { SpinSpeed = -2 } },
        };

        static Icon Sign() => new() { Shape = Theme.Icon("tempo"), Colour = Theme.Colour("action-primary") };
    }

    private static SceneObject Chart()
    {
        BarChart chart = new() { BarTemplate = Bar };
        // The start action and the Again button pass these same objects, so anything the chart
        // writes into them is still there on the next run.
        Value[] values = [new(0), new(35), new(60), new(100) { Highlighted = true }, new(80)];
        return new("Bars")
        {
            RectNode.Fill(), new StartAction { OnStart = () => chart.DisplayValues(values) },
            new SceneObject("Chart") { At(20, 324, 240, 150), new HorizontalGroup { Spacing = 20 }, chart },
            Buttons.Secondary("Again", () => chart.DisplayValues(values), At(280, 380, 112, 48)),
        };
    }

    /// <summary>
    /// Serves as the chart's template. The rect and the filled graphic each appear twice below,
    /// once for the Bar component to steer and once in the tree to be seen.
    /// </summary>
    private static SceneObject Bar()
    {
        var label = Tirro.UI.Parts.Label("", "Caption 1", "text-primary", HorizontalAlignment.Center);
        RoundedImage filled = new() { Radius = CornerRadius.Capsule };
        RectNode whole = Anchored.Inside(0, 0, 0, 24);
        return new("Bar")
        {
            new LayoutElement { Preferred = new(24, 150) },
            new Bar
            {
                Label = label, BarGraphicWrap = whole, BarGraphic = filled, ColorBasic = Theme.Colour("blue/300"),
                ColorHighlight = Theme.Colour("accent1"),
            },
            new SceneObject("Whole")
            {
                whole, new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("surface-sunken") },
                new SceneObject("Filled") { Anchored.Bottom(24), filled },
            },
            new SceneObject("Label") { Anchored.Bottom(20), label },
        };
    }

    /// <summary>
    /// The group comes from the array that the meter holds, which is how the meter reaches this
    /// segment.
    /// </summary>
    private static SceneObject Segment(Group lit) => new("Segment")
    {
        new LayoutElement { Preferred = new(28, 24) }, lit,
        new RoundedImage { Radius = 4, Colour = Theme.Colour("accent1") },
    };

    private static SceneObject Graph()
    {
        Line line = new() { Thickness = 3, Colour = Theme.Colour("action-primary") };
        BasicLineDraw graph = new() { Line = line };
        // The points are stored in this order before the scene starts, and DrawLines is left to
        // the start step.
        foreach (var point in new Vector2[] { new(0, 0), new(0.3f, 0.7f), new(0.6f, 0.4f), new(1, 1), new(2, 1) })
            graph.AddPoint(point);
        return new("Graph")
        {
            At(20, 644, 160, 120), new RoundedImage { Radius = 16 }, graph, new StartAction { OnStart = graph.DrawLines },
            new SceneObject("Line") { RectNode.Fill(), line },
        };
    }

    private static SceneObject Coloured()
    {
        var clicks = 0;
        RoundedImage target = new() { Radius = 24, Colour = Theme.Colour("c-chord") };
        // The options are "c-chord", "a-chord", "g-chord" and "d-chord". The target already has
        // the first colour, so the counter is raised before use: click 1 shows option 1, and click
        // 4 comes back to option 0.
        ColorChanger colour = new()
        {
            Target = target, TransitionDuration = 0.5f,
            Option = [.. "cagd".Select(static chord => Theme.Colour($"{chord}-chord"))],
        };
        return new("Coloured")
        {
            At(220, 644, 160, 120), target, colour,
            new Button { Clicked = { () => colour.SetColorAnimated(++clicks % colour.Option.Count) } },
        };
    }

    private sealed record Value(int Given) : IBarChartValue
    {
        /// <summary>
        /// Implemented explicitly because a C# type can't declare an ordinary member with its own
        /// name. It starts at Given but can be written, while Given keeps the number it was created
        /// with.
        /// </summary>
        int IBarChartValue.Value { get; set; } = Given;

        public bool Highlighted { get; set; }

        public bool Animated { get; set; } = true;
    }
}
