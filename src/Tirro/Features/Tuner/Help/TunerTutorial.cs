using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Tuner;

/// <summary>The tutorial that explains the tuner at the first visit, and what the page does meanwhile.</summary>
internal sealed class TunerTutorial
{
    /// <summary>The tutorial's key in the remote configuration.</summary>
    private const string Key = "tune";

    private readonly TunePageViewContent _page;
    private readonly PopupTutorials _steps;

    public TunerTutorial(ModeSwitch modes, TunerMeter meter, TunerHead head, TunePageViewContent page)
    {
        _page = page;
        _steps = TutorialScene.Build(
            [SetupForTunerTutorial], [TutorialDone],
            new(modes.Object.Rect, "Three ways to tune",
                "Auto goes from string to string. Chromatic names any note. By ear plays each string for you.",
                "Next")
            { Clicked = TutorialStep2 },
            new(meter.Object.Rect, "Pluck, and watch the needle",
                "It shows if your string is too low or too high. Turn the peg until the needle stands in the green.",
                "Next")
            {
                Picture = TunerStatusIndicatorTutorial.Build(), Clicked = TutorialStep3,
            },
            new(head.PegArea, "One string at a time",
                "The blue peg is the one to turn. A tap on another peg chooses its string.", "Start tuning"));
        _steps.Ended.AddListener(StartTuning);
    }

    public SceneObject Object => _steps.Object;

    /// <summary>Starts the tutorial, if the learner hasn't seen it and the configuration allows it.</summary>
    public void Begin()
    {
        if (!Object.Active || CoreModelLocator.CoreModel.Value.TirrookeData.TuneTutorialShown
            || !TutorialOverlays.IsTutorialAllowed(Key))
        {
            return;
        }

        _steps.Activate().LogErrors();
        _page.SceneData.OnTunerTutorialStarted.Raise();
    }

    /// <summary>Puts the page into the state that the tutorial explains. The learner's tuning stays.</summary>
    private void SetupForTunerTutorial()
    {
        _page.SetMode(TunerMode.Chromatic);
        _page.SetActiveString(1);
        _page.SetListening(false);
    }

    private void TutorialStep2() => _page.SetMode(TunerMode.Automatic);

    private void TutorialStep3() => _page.SetActiveString(0);

    /// <summary>Puts the page where the learner begins to tune. The tutorial may have ended before its last
    /// step.</summary>
    private void StartTuning()
    {
        TutorialStep2();
        TutorialStep3();
        _page.SetListening(true);
    }

    private void TutorialDone()
    {
        _page.SceneData.OnTunerTutorialCompleted.Raise();
        CoreModelLocator.CoreModel.CursorTirrookeData().Swap(static data => data with { TuneTutorialShown = true });
        _page.OpenTunerInfoBubble();
    }
}
