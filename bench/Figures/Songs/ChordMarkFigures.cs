/*
 * Plays one song over and over in a headless host whose sound output runs 0.02 % fast, and prints
 * how late the chord marks come as the session grows. Each pass of the loop waits until the song
 * plays, measures if the next row is due, plays to the middle and rewinds, so a short song fills
 * any session length. Rows follow the stage's clock, while the last line gives real time.
 */
using System.Diagnostics;
using Support;
using Support.Measures;
using Tirro.Model;
using Tirro.PlayAlong;

namespace Figures;

/// <summary>Measures the delay between a beat and its chord marker during a long session, with a sound device whose
/// clock runs fast. Goal: 20 ms. Arguments: [minutes]</summary>
internal static class ChordMarkFigures
{
    private const int MarksPerMeasurement = 10;

    public static void Print(string[] args)
    {
        // Over the default hour, a speed of 1.0002 adds up to 3600 * 0.0002 = 0.72 s, far above
        // the goal if nothing corrected it.
        var minutes = args.Length > 0 ? int.Parse(args[0]) : 60;
        using HeadlessHost host = new() { OutputSpeed = 1.0002 };
        using var cloud = PagesFigures.Open(host);
        CoreModelLocator.CoreModel.CursorTirrookeData().Swap(static data => data with
        {
            TutorialShown = true,
            StreamVersioPreference = SongStreamVersion.PracticeFull,
        });
        host.Step();
        _ = RouterSingleton.PushUrl("karaoke/101/player/");
        host.StepUntil(() => host.Stage.Scenes.Find<TirrookeViewContent>() is { TransportControl.IsLoading: false });
        host.Step(20);
        var page = host.Stage.Scenes.Find<TirrookeViewContent>()!;
        var song = page.TransportControl!;
        ChordMarkTiming marks = new(host);
        host.Click("Play");
        Console.WriteLine($"{"minutes",8}{"mean",8}{"worst",8}  ms late");
        var (begin, next, watch) = (host.Stage.Clock.Time, 0.0, Stopwatch.StartNew());
        while (next <= minutes)
        {
            host.StepUntil(() => song is { Transporting: true, IsLoading: false });
            if ((host.Stage.Clock.Time - begin) / 60 >= next)
            {
                var late = marks.MeasureDelays(MarksPerMeasurement);
                // MaxBy compares sizes but returns the value itself, so a mark that is early keeps
                // its minus sign.
                Console.WriteLine($"{next,8:0}{late.Average(),8:0.0}{late.MaxBy(Math.Abs),8:0.0}");
                // An hour gives rows at 0, 10, ... 60. Sessions under six minutes get a row a
                // minute.
                next += Math.Max(1, minutes / 6.0);
            }

            host.PlayUntil(song, song.Duration / 2);
            page.SongTransport.RewindToStart();
        }

        Console.WriteLine($"took {watch.Elapsed.TotalSeconds:0} s");
    }
}
