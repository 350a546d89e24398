/*
 * Drives the debug popups with which developers gain levels and change the daily practice, and the
 * progress toasts that such gains bring up. The constructor opens the application for each test
 * and waits for the data that both need. Test gains go through the same toasts as real ones, so
 * the tests also use them to check hiding, showing again and milestones.
 */
using Tirro.Levels;
using Tirro.Model;
using Tirro.Shell;

namespace Learning.Tests;

/// <summary>Developers can set any level and any day.</summary>
public sealed class DeveloperTests : ApplicationTest
{
    private static TirroModel Model => CoreModelLocator.CoreModel.Value;

    /// <summary>
    /// Looks the session up anew at each use. The model is replaced on a change, so a session kept
    /// in a local would not show later ticks.
    /// </summary>
    private static PracticeSession Practice => Model.PracticeSessionData.CurrentPracticeSession;

    public DeveloperTests()
    {
        Open();
        Host.StepUntil(static () => ProgressionManager.Instance?.ProgressionMetaData is not null
            && Practice.Tasks is not null);
        Host.Step(5);
    }

    [Fact]
    public void TestGainsRaiseLevelsButRecordNoActivity()
    {
        ProgressionMetaDebug.Show();
        Host.Step(60);
        Host.Click("Finish a chord practice");
        Host.Click("Finish a chord practice");
        Host.Step(5);
        Assert.Equal("LVL: 3 UC: 2 XP: 40", Host.Find("Chords").Find("Value")?.Get<TextLabel>()?.Text);
        // The two gains have raised the level shown but must leave no events, which would count as
        // real activity.
        Assert.Empty(Model.ProgressionData.ProgressionEvents);
        // Adds a real completion, so that "Begin anew" has more to clear than test gains.
        Progression.Complete("practice/chord/m1");
        Host.Step(5);
        Host.Click("Begin anew");
        Host.Step(5);
        // A loaded profile must not bring the old levels back, so the event is raised before the
        // check.
        TirroLogic.Instance!.ProfileLoaded.Raise();
        Host.Step(5);
        Assert.Equal(new(), Model.ProgressionData.CategoryLevelData);
    }

    [Fact]
    public void AHiddenProgressToastIsShownAgainInFull()
    {
        ProgressionMetaDebug.ChordCompletionTest();
        Host.Step(5);
        ProgressionMetaDebug.SongCompletionTest();
        var content = Host.Find("Earned").Find("Content")!.GetOrAdd<Group>();
        // Hides the toast in the middle of its fade, when its content is already less than half
        // opaque. The next gain must show it at 1 and not at the opacity where the fade was cut
        // off.
        Host.StepUntil(() => content.Alpha < 0.5f);
        ProgressionManager.Instance!.SetToastHidden();
        ProgressionManager.Instance.SetToastVisible();
        Host.Step(60);
        ProgressionMetaDebug.RoutineCompletionTest();
        Host.Step(60);
        Assert.Equal(1, content.Alpha);
    }

    [Fact]
    public void AMilestoneIsShownOnAFullPageIfEnabled()
    {
        ProgressionManager.Instance!.SetUseFullPageToasts(true);
        ProgressionMetaDebug.ChordCompletionTest();
        // One chord completion is not enough: the second one reaches the milestone.
        ProgressionMetaDebug.ChordCompletionTest();
        Host.WaitFor("Milestone");
        Host.Find("Progress toast").Get<ProgressionToast>()!.CloseFullScreenToast();
        Host.StepUntil(() => Host.Stage.Scenes.Find("Milestone") is null);
    }

    [Fact]
    public void AMilestoneIsNotShownAgainIfItsBannerWasHiddenEarly()
    {
        var levels = ProgressionManager.Instance!;
        levels.SetUseFullPageToasts(true);
        ProgressionMetaDebug.ChordCompletionTest();
        ProgressionMetaDebug.ChordCompletionTest();
        Host.WaitFor("Milestone");
        var banner = Host.Find("Earned");
        // Hides the banner while the milestone covers it, so the banner has not run its course
        // when the milestone is closed.
        levels.SetToastHidden();
        Host.Find("Progress toast").Get<ProgressionToast>()!.CloseFullScreenToast();
        Host.StepUntil(() => Host.Stage.Scenes.Find("Milestone") is null);
        levels.SetToastVisible();
        Host.StepUntil(() => banner.Active);
        // Waits for the banner to come back and finish, as its end is where the milestone could be
        // shown a second time.
        Host.StepUntil(() => !banner.Active);
        // Each page shows a single popup.
        RouterSingleton.PushUrl("profile/");
        Host.Step(120);
        Assert.Null(Host.Stage.Scenes.Find("Milestone"));
    }

    [Fact]
    public void DevelopersCanCompleteAndResetTheDailyPractice()
    {
        DailyPracticeDebugPopup.Show();
        Host.Step(60);
        Host.Click("As if on module 13");
        Host.Click("New tasks");
        Host.Step(30);
        // The number of tasks depends on the module, and for module 13 it is four.
        Assert.Equal(4, Practice.Tasks?.Count);
        Host.Click("Finish all tasks");
        Host.Step(5);
        Assert.True(Practice.Completed);
        Host.Click("Take the ticks away");
        Host.Step(5);
        // Taking the ticks away must reset both the session and each task, as either could be left
        // completed without the other.
        Assert.False(Practice.Completed || Practice.Tasks!.Exists(static task => task.Completed));
    }
}
