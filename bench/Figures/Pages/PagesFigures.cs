using System.Diagnostics;
using Backend;
using Tirro;
using Tirro.Model;

namespace Figures;

/// <summary>Measures frames of the application while pages open, scroll and are idle. Goal: 16.7 ms. Arguments:
/// [density]</summary>
internal static class PagesFigures
{
    /// <summary>Starts the application without the onboarding.</summary>
    internal static Cloud Open(HeadlessHost host, Func<HttpRequestMessage, Task<HttpResponseMessage?>>? web = null)
    {
        var cloud = Rehearsal.OpenCloudWithoutOnboarding(host);
        cloud.Web.Interceptor = web;
        Rehearsal.StartApplication(host, cloud);
        host.Step(120);
        return cloud;
    }

    public static void Print(string[] args)
    {
        var density = args.Length > 0 ? float.Parse(args[0]) : 1;
        const int rounds = 20;
        using HeadlessHost host = new((int)(412 * density), (int)(892 * density), density);
        using var cloud = Open(host);
        CoreModelLocator.CoreModel.CursorTirrookeData().Swap(static data => data with { TuneTutorialShown = true });

        Console.WriteLine($"{"",-40}{"mean",8}{"95 %",8}{"worst",8}  ms a frame{"bytes",9}");
        foreach (var page in new[]
        {
            "learn/", "learn/module_1_1.json", "play/", "tune/", "settings/", "settings/tuning/", "menu/",
            "karaoke/101/player/",
        })
        {
            Measure($"Open {page} and go back", 60, frame =>
            {
                if (frame == 0)
                    _ = RouterSingleton.PushUrl(page);
                else if (frame == 30)
                    RouterSingleton.GoBack();
            });
        }

        foreach (var page in new[] { "home/", "learn/", "play/", "tune/", "settings/" })
        {
            _ = RouterSingleton.PushUrl(page);
            host.Step(60);
            Measure($"{page} rests", 60, static _ => { });
        }

        Scroll("learn/", "Learn");
        _ = RouterSingleton.PushUrl("karaoke/101/player/");
        host.StepUntil(() => host.Stage.Scenes.Find("Bar 0") is not null);
        host.Step(60);
        host.Click("Play");
        host.Step(150);
        Measure("A song plays", 60, static _ => { });

        host.Stage.ResizeSurface((int)(892 * density), (int)(412 * density), density);
        Scroll("settings/", "Settings", " on a wide screen");

        void Scroll(string address, string page, string how = "")
        {
            _ = RouterSingleton.PushUrl(address);
            host.Step(60);
            Measure($"{address} scrolls{how}", 60, frame =>
            {
                if (host.Stage.Scenes.Find(page)?.GetBelow<ScrollView>() is { } view)
                    view.NormalisedPosition = new(0, 0.5f + 0.5f * MathF.Sin(frame * 0.1f));
            });
        }

        void Measure(string name, int length, Action<int> act)
        {
            List<double> frames = [];
            long bytes = 0;
            for (var i = 0; i < rounds * length; i++)
            {
                var (start, before) = (Stopwatch.GetTimestamp(), GC.GetAllocatedBytesForCurrentThread());
                act(i % length);
                host.Step();
                bytes += GC.GetAllocatedBytesForCurrentThread() - before;
                frames.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            }

            frames.Sort();
            Console.WriteLine(
                $"{name,-40}{frames.Average(),8:0.000}{frames[frames.Count * 95 / 100],8:0.000}"
                + $"{frames[^1],8:0.000}{bytes / frames.Count,21}");
        }
    }
}
