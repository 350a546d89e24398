using Support.Sounds;
using Tirro.Model;
using Tirro.PlayAlong;
using Tirro.Songs;

namespace Figures;

/// <summary>Measures the main thread's time per frame during animations and playback. Goal: 16.7 ms. Arguments: [width
/// height density]</summary>
internal static class AnimationFigures
{
    private static readonly (int Width, int Height, float Density)[] Windows =
        [(412, 892, 1), (412, 892, 2), (1600, 900, 1), (1600, 900, 2)];

    public static void Print(string[] args)
    {
        var windows = args.Length == 3
            ? [(int.Parse(args[0]), int.Parse(args[1]), float.Parse(args[2]))]
            : Windows;
        foreach (var (width, height, density) in windows)
        {
            FrameTimes.PrintHeader(width, height, density);
            // What other threads load is there as early as a learner has it.
            using HeadlessHost host = new((int)(width * density), (int)(height * density), density)
            {
                HasPendingWork = static () => true,
            };
            using var cloud = PagesFigures.Open(host);
            Tuner(host);
            Song(host);
            Popups(host);
        }
    }

    private static void Tuner(HeadlessHost host)
    {
        _ = RouterSingleton.PushUrl("tune/");
        host.Step(60);
        FrameTimes.Measure(host, "An explanation floats", 300);
        CoreModelLocator.CoreModel.CursorTirrookeData().Swap(
            static data => data with { TuneTutorialShown = true, TutorialShown = true });
        _ = RouterSingleton.PushUrl("home/");
        host.Step(60);
        _ = RouterSingleton.PushUrl("tune/");
        host.Step(60);
        FrameTimes.Measure(host, "The tuner waits", 300);
        host.PlayIntoMicrophone(WaveguideString.Play([.. Enumerable.Range(60, 10)]));
        FrameTimes.Measure(host, "The tuner hears strings", 600);
    }

    private static void Song(HeadlessHost host)
    {
        _ = RouterSingleton.PushUrl("karaoke/101/player/");
        host.WaitFor("Bar 0");
        host.Step(60);
        host.Click("Play");
        // The bars that are counted in.
        host.Step(300);
        host.PlayIntoMicrophone(WaveguideString.Play([.. Enumerable.Range(0, 30).Select(static i => 60 + i % 3 * 4)]));
        FrameTimes.Measure(host, "A song plays", 900);
        FrameTimes.Measure(host, "  and jumps back and on each second", 600, frame =>
        {
            if (frame % 60 == 0)
                host.Stage.Keys.Post(new(frame % 120 == 0 ? Key.Left : Key.Right));
        });
        var tempo = host.Stage.Scenes.Find<TirrookeViewContent>()!.SongTransport.Tempo.Object.GetBelow<Slider>()!.Rect;
        FrameTimes.Measure(host, "  and changes its tempo each second", 600, frame =>
        {
            var place = Vector2.Transform(
                Vector2.Lerp(tempo.Min, tempo.Max, frame % 120 == 0 ? 0.1f : 0.9f), tempo.ToWorld);
            if (frame % 60 == 0)
                host.Stage.Pointers.Post(new(PointerPhase.Pressed, place, 0));
            else if (frame % 60 == 5)
                host.Stage.Pointers.Post(new(PointerPhase.Released, place, 0));
        });
    }

    private static void Popups(HeadlessHost host)
    {
        _ = RouterSingleton.PushUrl("play/");
        host.Step(120);
        FrameTimes.Measure(host, "A popup comes and goes", 600, frame =>
        {
            if (frame % 60 == 0)
            {
                _ = ModalPopup.Show(
                    PopupFrame.Medal("info"), "A question", "Some words that need more than one line.", "Yes", "No");
            }
            else if (frame % 60 == 30)
            {
                host.Stage.Keys.Post(new(Key.Escape));
            }
        });
        var page = host.Stage.Scenes.Find<PlayPageViewContent>()!;
        FrameTimes.Measure(host, "A sheet comes and goes", 600, frame =>
        {
            if (frame % 60 == 0)
                page.SettingsPanelActive.Value = true;
            else if (frame % 60 == 30)
                host.Stage.Keys.Post(new(Key.Escape));
        });
    }
}
