/*
 * Prints a table of mean, 95th percentile and worst time for several scenes. Measure loads a scene
 * into a headless host and times moving and drawing it, frame by frame, until the given seconds
 * are over. MeasureCard times the creation of objects instead, without drawing them. The seconds
 * must be above zero, as the statistics need at least one sample.
 */
using System.Diagnostics;
using Frames;
using Gallery;

// What a frame costs on one core, drawn by the processor. 16.7 ms is the limit for 60 frames a second.
// Frames [seconds for each line]
var seconds = args.Length > 0 ? double.Parse(args[0]) : 2;
Console.WriteLine($"{"",-46}{"mean",8}{"95 %",8}{"worst",8}  ms a frame");

Measure("900 shapes, 50 gradients, 50 shadows, 200 texts", 1, Crowd.Build, Crowd.Move);
Measure("  the same, standing still", 1, Crowd.Build, _ => { });
foreach (var density in (float[])[1, 2])
{
    Measure($"Home page scrolls, density {density}", density, HomeScene.Build, Scroll);
    Measure("  the same, standing still", density, HomeScene.Build, _ => { });
}

Measure("A new bar: 45 words measured, 15 drawn", 1, Lyrics.Build, Lyrics.Measure);
MeasureCard();

void Measure(string name, float density, Func<SceneObject> build, Action<Stage> move)
{
    using HeadlessHost host = new((int)(412 * density), (int)(892 * density), density);
    host.Stage.Scenes.Load(name, build());
    // Frames that aren't timed, so that first layout and compilation weigh less.
    host.Step(60);
    List<double> frames = [];
    for (var watch = Stopwatch.StartNew(); watch.Elapsed.TotalSeconds < seconds;)
    {
        var start = watch.Elapsed;
        move(host.Stage);
        host.Step();
        frames.Add((watch.Elapsed - start).TotalMilliseconds);
    }

    // The percentile and the worst are read by position, so the order matters: of 200 frames,
    // index 190 is the 95 % and the last is the slowest.
    frames.Sort();
    Console.WriteLine($"{name,-46}{frames.Average(),8:0.000}{frames[frames.Count * 95 / 100],8:0.000}{frames[^1],8:0.000}");
}

static void Scroll(Stage stage)
{
    var view = stage.Scenes.Find<ScrollView>()!;
    // Swings between 0 and 1, from end to end and back in about 209 frames. It follows the frame
    // count and not the time, so a slow computer scrolls through the same positions.
    view.NormalisedPosition = new(0, 0.5f + 0.5f * MathF.Sin(stage.Clock.Frame * 0.03f));
}

void MeasureCard()
{
    using HeadlessHost host = new();
    SceneObject root = new("Root") { RectNode.Fill() };
    host.Stage.Scenes.Load("Cards", root);
    host.Step();
    List<double> cards = [];
    for (var watch = Stopwatch.StartNew(); watch.Elapsed.TotalSeconds < seconds;)
    {
        // One card is too quick to time well, so a sample is the average of 100.
        var start = watch.Elapsed;
        for (var i = 0; i < 100; i++)
            root.Add(Crowd.Card());
        cards.Add((watch.Elapsed - start).TotalMilliseconds / 100);
        // Outside the sample, and without it the root would grow with every round. The copy is
        // needed because destroying a card changes the list of children.
        foreach (var card in root.Children.ToArray())
            card.DestroyNow();
    }

    cards.Sort();
    Console.WriteLine($"{"A card of 30 objects from its template",-46}{cards.Average(),8:0.000}{cards[cards.Count * 95 / 100],8:0.000}{cards[^1],8:0.000}");
}
