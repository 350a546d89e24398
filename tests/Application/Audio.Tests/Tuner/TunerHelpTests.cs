/*
 * Checks how the tutorial and the tips of the tuner share the screen with popups, the back key and
 * navigation. Most tests open the page as on a first visit, go through the bubbles with "Next" and
 * then pluck a string. The tuned strings show whether the tuner listens again, as it ignores the
 * microphone during the tutorial. Steps between clicks let one bubble give way to the next.
 */
using Orvo.Music.Instrument;
using Support.Sounds;
using Tirro.Model;
using Tirro.Tuner;
using Tirro.UI;

namespace Audio.Tests;

/// <summary>The tutorial of the first visit to the tuner, and its tips.</summary>
public sealed class TunerHelpTests : TunePageTest
{
    [Fact]
    public void PopupsWaitUntilTheTutorialOfTheFirstVisitEnds()
    {
        Open(TuningType.Baritone, isFirstVisit: true);
        Host.Step(30);
        // Requested while the tutorial is open, so it has to wait. Its button must be absent at
        // each step below and appear only after "Start tuning".
        var answer = ModalPopup.Show(PopupFrame.Medal("info"), "News", "Another popup.", "Fine");
        foreach (var (mode, button) in new[]
        {
            (TunerMode.Chromatic, "Next"), (TunerMode.Automatic, "Next"), (TunerMode.Automatic, "Start tuning"),
        })
        {
            // The tutorial switches the page to the mode it explains, so the mode tells which step
            // is open.
            Assert.Equal(mode, Data.Mode);
            Assert.Null(Host.Stage.Scenes.Find("Fine"));
            Host.Click(button);
            Host.Step(40);
        }

        Host.Click("Fine");
        Host.Step(40);
        Assert.True(answer.IsResolved);
        Assert.True(CoreModelLocator.CoreModel.Value.TirrookeData.TuneTutorialShown);
        Pluck(50, 1.5);
        Assert.Equal([0], Data.TunedStrings);
    }

    /// <summary>The tuner doesn't listen during its tutorial. In a lesson there is none, but the page may learn that it
    /// is a lesson only after the tutorial has begun.</summary>
    [Fact]
    public void ATunerOpenedByALessonListensDespiteTheTutorial()
    {
        Open(isFirstVisit: true);
        Host.WaitFor("Three ways to tune");
        // Changes the type behind the open tutorial, as a page does that learns late of its
        // lesson. The pluck below counts only if the tuner listens from then on.
        CoreModelLocator.CoreModel.CursorTunePage().Swap(static page => page with { TunerType = TunerType.Slim });
        Host.Step(60);
        Pluck(67, 1.5);
        Assert.Equal([0], Data.TunedStrings);
    }

    [Fact]
    public void LeavingDuringTheTutorialReleasesPopups()
    {
        Open(isFirstVisit: true);
        Host.Step(30);
        Host.Click("Next");
        RouterSingleton.PushUrl("home/");
        Host.Step(5);
        // The bubble has to go with the page, within 5 steps, and not stay above the next one.
        Assert.Null(Host.Stage.Scenes.Find("Bubble"));
        Host.Step(60);
        // A popup that opens and closes here shows that the tutorial no longer holds others back.
        ModalPopup.Show(PopupFrame.Medal("info"), "News", "Another popup.", "Fine");
        Host.Step(40);
        Host.Click("Fine");
        Host.Step(40);
        Assert.False(PopupManager.Instance!.IsPopupOpen);
        RouterSingleton.PushUrl("tune/");
        // The tutorial was left before its end, so it doesn't count as shown and starts again.
        Host.Step(60);
        Host.WaitFor("Three ways to tune");
        // The tutorial is open, so nothing is tuned.
        Pluck(67, 1.5);
        Assert.Empty(Data.TunedStrings);
    }

    /// <summary>Presses the key before, during and after the change to the next step.</summary>
    [Theory]
    [InlineData(0, 0)]
    [InlineData(1, 3)]
    [InlineData(2, 40)]
    public void TheBackKeyClosesTheTutorialButNotThePage(int steps, int frames)
    {
        Open(isFirstVisit: true);
        Host.Step(30);
        for (var step = 0; step < steps; step++)
        {
            Host.Step(40);
            Host.Click("Next");
        }

        Host.Step(frames);
        Host.PressKey(Key.Escape);
        Host.Step(60);
        Assert.Equal("tune/", RouterSingleton.CurrentUrl);
        Assert.False(PopupManager.Instance!.IsPopupOpen);
        Assert.Null(Host.Stage.Scenes.Find("Bubble"));
        // Closing it counts as having seen it, and the mode returns to the automatic one from
        // whichever the tutorial was explaining.
        Assert.Equal((TunerMode.Automatic, true),
            (Data.Mode, CoreModelLocator.CoreModel.Value.TirrookeData.TuneTutorialShown));
        Pluck(67, 1.5);
        Assert.Equal([0], Data.TunedStrings);
    }

    [Fact]
    public void TheBackKeyClosesTheTipsBeforeThePage()
    {
        Open();
        Tuner.OpenTunerInfo();
        Host.Step(40);
        Host.WaitFor("Good to know");
        // The first press closes only the tips and keeps the address. The second one leaves the
        // page.
        foreach (var address in new[] { "tune/", "home/" })
        {
            Host.PressKey(Key.Escape);
            Host.Step(60);
            Assert.Equal((address, null), (RouterSingleton.CurrentUrl, Host.Stage.Scenes.Find("Good to know")));
        }
    }

    [Theory]
    [InlineData(TuningType.LowG, "lesson/1-2?collection=module_1_1")]
    [InlineData(TuningType.Baritone, "lesson/b1-1?collection=module_bar_1_1")]
    public void TheVideoFromTheTipsLeadsBackToTheTuner(TuningType tuning, string lesson)
    {
        Open(tuning);
        Tuner.OpenTunerInfo();
        Host.Step(40);
        Host.Click("Watch how it's done");
        Host.WaitFor("Video lesson");
        Assert.StartsWith(lesson, RouterSingleton.CurrentUrl);
        // Waits until the old page is gone. Otherwise the wait for "Tuner" below could find it,
        // rather than the one that the back key opens.
        Host.StepUntil(() => Host.Stage.Scenes.Find<TunePageViewContent>() is null);
        Host.PressKey(Key.Escape);
        Host.WaitFor("Tuner");
        Assert.Equal("tune/", RouterSingleton.CurrentUrl);
    }

    [Fact]
    public void TheQuestionAboutTheTutorialClosesWithThePage()
    {
        // A text as first argument selects the Open of the base class. It doesn't mark the
        // tutorial as shown and attaches no listeners to the tuner, which isn't open yet.
        Open("home/");
        RouterSingleton.PushUrl("tune/");
        Host.WaitFor("Not now");
        // Going back without an answer must not use up the question: it has to come again on the
        // next visit.
        RouterSingleton.GoBack();
        Host.Step(90);
        Assert.False(PopupManager.Instance?.IsPopupOpen);
        RouterSingleton.PushUrl("tune/");
        Host.WaitFor("Not now");
        Host.Click("Not now");
        Host.WaitFor("Three ways to tune");
    }
}
