using Tirro.EarTraining;
using Tirro.Model;
using Tirro.Practice;
using Tirro.Shell;

namespace Figures;

/// <summary>Measures the main thread's time per frame during gestures, answers and resizing on freshly opened pages.
/// Goal: 16.7 ms. Arguments: [width height density] [filter]</summary>
internal static class InteractionFigures
{
    public static void Print(string[] args)
    {
        var (width, height, density) = args.Length >= 3
            ? (int.Parse(args[0]), int.Parse(args[1]), float.Parse(args[2]))
            : (412, 892, 1);
        var wanted = args.Length % 3 == 1 ? args[^1] : "";
        // What other threads load is there as early as a learner has it.
        using HeadlessHost host = new((int)(width * density), (int)(height * density), density)
        {
            HasPendingWork = static () => true,
        };
        using var cloud = PagesFigures.Open(host);
        CoreModelLocator.CoreModel.CursorTirrookeData().Swap(
            static data => data with { TuneTutorialShown = true, TutorialShown = true });
        FrameTimes.PrintHeader(width, height, density);
        Measure("The home page is flung up and down", "home/", Fling);
        Measure("The songs are flung", "play/", Fling);
        Measure("The path is flung", "learn/?whole_path=true", Fling);
        Measure("A module is flung", "learn/module_1_1.json", Fling);
        Measure("The chord library is flung", "chordlibrary/", Fling);
        Measure("The profile is flung", "profile/", Fling);
        Measure("The settings are flung", "settings/", Fling);
        Measure("A page is drawn back by a finger", "learn/module_1_1.json", frame =>
        {
            if (frame == 100)
                _ = RouterSingleton.PushUrl("learn/module_1_1.json");
            Swipe(frame % 100, new(0.01f, 0.5f), new(0.9f, 0.5f));
        });
        Measure("The tempo of eight chords is dragged", "practice/strum/8-1?chords=C,Am,F,G7,Dm,Em,G,A", frame =>
        {
            if (host.Stage.Scenes.Find<PopupTutorials>() is { IsRunning: true } explanation)
                explanation.NextStep();
            if (frame == 50)
                host.Stage.Keys.Post(new(Key.Space));
            if (frame < 100)
                return;
            var tempo = host.Stage.Scenes.Find<StrumPageViewContent>()!.Object.GetBelow<Slider>()!.Rect;
            var part = 0.5f + 0.4f * MathF.Sin(frame / 30f);
            host.Stage.Pointers.Post(new(
                frame == 100 ? PointerPhase.Pressed : frame == 399 ? PointerPhase.Released : PointerPhase.Moved,
                Vector2.Transform(Vector2.Lerp(tempo.Min, tempo.Max, part), tempo.ToWorld)));
        });
        string[] tabs = ["home/", "learn/", "play/", "practice/", "tune/"];
        Measure("One tab after another", "home/", frame =>
        {
            if (frame % 40 == 0)
                _ = RouterSingleton.PushUrl(tabs[frame / 40 % tabs.Length]);
        });
        Measure("Ears are asked and answer", "eartraining/higher_or_lower:10", frame =>
        {
            if (frame % 60 == 30)
                Answer();
            else if (frame % 60 == 0 && frame > 0)
                host.Stage.Keys.Post(new(Key.Enter));
        });
        foreach (var task in CoreModelLocator.CoreModel.Value.DailyChallengeData.Objectives.Take(2))
        {
            CoreModelLocator.CoreModel.DailyChallengeDataCursor()
                .Swap(today => today.WithObjectiveProgress(task.Id, task.TargetValue));
        }

        Measure("Chests open", "challenge/", frame =>
        {
            if (frame == 0)
                host.Stage.Scenes.Find("Open your chests")?.GetBelow<Button>()?.Press();
            else if (frame % 100 == 0)
                host.Stage.Scenes.Find("Continue")?.GetBelow<Button>()?.Press();
        });
        Measure("The window turns on the songs", "play/", Turn);
        Measure("The window grows on the home page", "home/", Grow);
        Measure("The window grows on the path", "learn/", Grow);
        host.Stage.ResizeSurface(
            (int)(Math.Max(width, height) * density), (int)(Math.Min(width, height) * density), density);
        Measure("A song of many chords on a wide screen", "karaoke/123/player/", frame =>
        {
            if (frame == 0)
                host.Stage.Scenes.Find("Play")?.GetBelow<Button>()?.Press();
        });

        void Measure(string name, string address, Action<int> act)
        {
            if (!name.Contains(wanted))
                return;
            _ = RouterSingleton.PushUrl("menu/");
            host.Step(60);
            _ = RouterSingleton.PushUrl(address);
            host.Step(120);
            FrameTimes.Measure(host, name, 400, act);
        }

        void Fling(int frame) =>
            Swipe(frame % 50,
                frame < 250 ? new(0.5f, 0.3f) : new(0.5f, 0.7f), frame < 250 ? new(0.5f, 0.7f) : new(0.5f, 0.3f));

        void Swipe(int frame, Vector2 from, Vector2 to)
        {
            const int length = 8;
            if (frame > length)
                return;
            var size = host.Stage.Surface.Size;
            host.Stage.Pointers.Post(new(
                frame == 0 ? PointerPhase.Pressed : frame == length ? PointerPhase.Released : PointerPhase.Moved,
                Vector2.Lerp(from, to, (float)frame / length) * size, 0));
        }

        void Answer()
        {
            var session = host.Stage.Scenes.Find<EarTrainingExercisePageView>();
            if (session?.Value?.CurrentFlashcard?.Challenge.CorrectAnswer is [var right, ..])
                host.Stage.Scenes.Find(right)?.GetBelow<Button>()?.Press();
        }

        void Turn(int frame)
        {
            if (frame % 100 == 50)
                host.Stage.ResizeSurface((int)(height * density), (int)(width * density), density);
            else if (frame % 100 == 0)
                host.Stage.ResizeSurface((int)(width * density), (int)(height * density), density);
        }

        void Grow(int frame)
        {
            var more = frame < 200 ? frame : 400 - frame;
            host.Stage.ResizeSurface((int)((width + more) * density), (int)((height + more / 2) * density), density);
        }
    }
}
