/*
 * Times scenes on a HeadlessHost and prints mean, 95th percentile and worst time for each line.
 * Measure loads a scene that it builds, while MeasureHome opens the application and goes to its
 * home page. Both let some frames pass untimed and then hand over to MeasureFrames, which repeats
 * a move and a step until the seconds are over. MeasureCard times the building of objects instead
 * of frames. The moves defined here advance by frame and not by elapsed time, so a slow machine
 * shows the same motion in more time.
 */
using System.Diagnostics;
using Gallery;

namespace Figures;

/// <summary>Measures frames drawn by the processor. Goal: 16.7 ms. On a busy machine, compare the column "cpu", the
/// processor time of all threads. Arguments: [seconds per line] [filter]</summary>
internal static class FramesFigures
{
    public static void Print(string[] args)
    {
        var seconds = args.Length > 0 ? double.Parse(args[0]) : 2;
        // An empty filter is contained in every name, so by default nothing is skipped. Each line
        // is matched by its own name and with case: "Home page" does not select the lines "  the
        // same" below it.
        var wanted = args.Length > 1 ? args[1] : "";
        Console.WriteLine($"{"",-50}{"mean",8}{"95 %",8}{"worst",8}  ms a frame{"cpu",8}{"bytes",9}");

        Measure("900 shapes, 50 gradients, 50 shadows, 200 texts", 1, CrowdScene.Build, _ => { });
        Measure("  the same, standing still", 1, () => CrowdScene.Build(moves: false), _ => { });
        foreach (var density in (float[])[1, 2])
        {
            MeasureHome($"Home page scrolls, density {density}", density, HomeAnimations.Scroll);
            MeasureHome("  the same, standing still", density, static (_, _) => { });
            MeasureHome("  the same, growing and shrinking", density, HomeAnimations.Grow);
            MeasureHome("  the same, growing blurred behind a popup", density, HomeAnimations.GrowBlur);
            MeasureHome("  another page slides over it, and back", density, HomeAnimations.Slide);
        }

        foreach (var density in (float[])[1, 2])
        {
            Measure($"15 shapes of distance fields slide, density {density}", density, FieldsScene.Build, Sway);
            Measure("  the shapes standing still", density, FieldsScene.Build, _ => { });
            // The extra root gives Grow one parent to scale, with the whole scene of shapes below
            // it.
            Measure("  the shapes growing and shrinking", density, () => new("Growing") { FieldsScene.Build() }, Grow);
        }

        Measure("10,000 rows scroll", 1, RowsScene.Build, ScrollOn);
        foreach (var density in (float[])[1, 2])
        {
            Measure($"10,000 rows in a list that recycles, density {density}", density, ListScene.Build, ScrollAndTurn);
            Measure("  the same in such a list, flung", density, ListScene.Build, Fling);
        }

        Measure("900 rectangles move, nothing to draw", 1, RectLayouts.Build, RectLayouts.Move);
        Measure("30 rows of 30 laid out anew", 1, RectLayouts.BuildGroups, RectLayouts.ResizeOneChildPerRow);
        Measure("One text changes on a page of 300 cards", 1, RectLayouts.BuildCards, RectLayouts.ChangeFirstTitle);
        Measure("5,000 presented items show other values", 1, PresentedItems.BuildByIndex, PresentedItems.Reverse);
        Measure("  one of them moves to the start", 1, PresentedItems.BuildByKey, PresentedItems.MoveLast);
        Measure("  all change their places", 1, PresentedItems.BuildByKey, PresentedItems.Reverse);
        Measure("  all make way for others", 1, PresentedItems.BuildByKey, PresentedItems.Replace);
        Measure("A new bar: 45 words measured, 15 drawn", 1, LyricMeasurement.Build, LyricMeasurement.Measure);
        MeasureCard();

        void Measure(string name, float density, Func<SceneObject> build, Action<Stage> move)
        {
            // Returns before the host and the scene are made, so a skipped line costs next to
            // nothing.
            if (!name.Contains(wanted))
                return;
            using HeadlessHost host = new((int)(412 * density), (int)(892 * density), density);
            host.Stage.Scenes.Load(name, build());
            // These frames are not timed, which keeps the cost of the first ones out of the
            // figures.
            host.Step(60);
            MeasureFrames(name, host, move);
        }

        // In the application, for a learner who has just begun.
        void MeasureHome(string name, float density, Action<Stage, SceneObject> move)
        {
            if (!name.Contains(wanted))
                return;
            using HeadlessHost host = new((int)(412 * density), (int)(892 * density), density)
            {
                HasPendingWork = static () => true,
            };
            using var cloud = PagesFigures.Open(host);
            _ = RouterSingleton.PushUrl("home/");
            // The page must be there before Find looks for it. It is looked up once, outside the
            // timed frames.
            host.WaitFor("Home continue");
            host.Step(120);
            // Pending work is reported only while the page opens and settles, not during the
            // measured frames.
            host.HasPendingWork = static () => false;
            var page = host.Find("Home");
            MeasureFrames(name, host, stage => move(stage, page));
        }

        void MeasureFrames(string name, HeadlessHost host, Action<Stage> move)
        {
            // The room for a million times is reserved before the allocation count is read, so the
            // list adds nothing to the bytes unless it outgrows that.
            List<double> frames = new(1_000_000);
            var used = Environment.CpuUsage.TotalTime;
            var allocated = GC.GetAllocatedBytesForCurrentThread();
            // At least one frame has to be measured, because the averages below divide by their
            // number; the seconds must therefore be above 0.
            for (var watch = Stopwatch.StartNew(); watch.Elapsed.TotalSeconds < seconds;)
            {
                var start = watch.Elapsed;
                move(host.Stage);
                host.Step();
                frames.Add((watch.Elapsed - start).TotalMilliseconds);
            }

            // Bytes are those of this thread alone, but the processor time is that of the whole
            // process, so "cpu" can exceed the mean when several threads work.
            var bytes = (GC.GetAllocatedBytesForCurrentThread() - allocated) / frames.Count;
            var cpu = (Environment.CpuUsage.TotalTime - used).TotalMilliseconds / frames.Count;
            Print(name, frames, $"{cpu,20:0.000}{bytes,9}");
        }

        // Adds the sine to the position instead of setting it. The steps cancel out over a period
        // of about 126 frames, so the shapes swing by about 40 units and do not drift away.
        static void Sway(Stage stage)
        {
            foreach (var part in stage.Scenes.Active.Roots[0].Children)
                part.Rect.Position += new Vector2(MathF.Sin(stage.Clock.FrameCount * 0.05f), 0);
        }

        // Sets the scale between 0.8 and 1.
        static void Grow(Stage stage) =>
            stage.Scenes.Active.Roots[0].Rect.Scale = new(0.9f + 0.1f * MathF.Sin(stage.Clock.FrameCount * 0.05f));

        static void ScrollOn(Stage stage) => stage.Scenes.Find<ScrollView>()!.Content.Position += new Vector2(0, 20);

        // Up and down, so that the list never stands at an end.
        static void ScrollAndTurn(Stage stage) => ScrollBy(stage, 20);

        // As fast as a row a frame: every frame has one to recycle.
        static void Fling(Stage stage) => ScrollBy(stage, 62);

        // Goes 2000 frames one way and 2000 back: 40,000 units each way at 20 a frame, 124,000 at
        // 62.
        static void ScrollBy(Stage stage, float way) =>
            stage.Scenes.Find<ScrollView>()!.Content.Position +=
                new Vector2(0, stage.Clock.FrameCount % 4000 < 2000 ? way : -way);

        void MeasureCard()
        {
            using HeadlessHost host = new();
            SceneObject root = new("Root") { RectNode.Fill() };
            host.Stage.Scenes.Load("CardsPage", root);
            host.Step();
            List<double> cards = [];
            for (var watch = Stopwatch.StartNew(); watch.Elapsed.TotalSeconds < seconds;)
            {
                var start = watch.Elapsed;
                for (var i = 0; i < 100; i++)
                    root.Add(CardsPage.Build());
                // Each entry is the mean of 100 cards, so the worst value printed is the worst
                // batch, not the worst card.
                cards.Add((watch.Elapsed - start).TotalMilliseconds / 100);
                // Destroying is outside the timed span. The loop walks a copy, so that removing
                // cards cannot disturb it.
                foreach (var card in root.Children.ToArray())
                    card.DestroyNow();
            }

            Print("A card of 30 objects from its template", cards);
        }

        // Sorts the caller's list in place, and needs at least one time in it. With 200 times, the
        // 95 % column shows index 190.
        static void Print(string name, List<double> times, string more = "")
        {
            times.Sort();
            Console.WriteLine(
                $"{name,-50}{times.Average(),8:0.000}{times[times.Count * 95 / 100],8:0.000}{times[^1],8:0.000}{more}");
        }
    }
}
