/*
 * Runs the packaged workflows inside an open application, and checks the texts, pages and
 * notifications that they bring about. Tests first wait until the programs are loaded, then cause
 * events by playing a song, calling Report or letting days pass. Report and PassDays both end in
 * WaitForWorkflows, which alternates between steps of the host and work of the cloud. The tests
 * about days away build a cloud of their own that shares the host's clock, and must hand it to
 * WaitForWorkflows, which otherwise settles the cloud of the base class.
 */
using Backend;
using Modules.Init;
using Orvo.Remoting;
using Orvo.Remoting.Analytics;
using Orvo.Workflow;
using Tirro;
using Tirro.PlayAlong;

namespace Playing.Tests;

/// <summary>The packaged workflows in the running application.</summary>
public sealed class PublishedWorkflowTests : ApplicationTest
{
    private const string Question = "What next?";
    private const string Praise = "Three songs this week, and counting. Good to see you.";

    private static readonly string[] WorkflowIds =
        ["come-back", "first-song", "slow-down", "tester-feedback", "three-songs"];

    /// <summary>
    /// False as long as the machine isn't registered or one of the listed workflows has no program
    /// yet. An event reported before that could be missed.
    /// </summary>
    private bool AreWorkflowsLoaded => ServiceManager.GetInstance<WorkflowVirtualMachine>() is { } machine &&
        WorkflowIds.All(id => machine.Library.ProgramOf(id) is not null);

    /// <summary>
    /// Compares the whole text, and doesn't ask whether the label is active.
    /// </summary>
    private bool IsShown(string text) => Host.Stage.Scenes.FindAll<TextLabel>().Exists(t => t.Text == text);

    [Theory]
    [InlineData("Main", "play/")]
    [InlineData("Secondary", "learn/")]
    public void AsksWhatToDoNextAfterTheFirstSong(string button, string address)
    {
        Open();
        Host.StepUntil(() => AreWorkflowsLoaded);
        PlaySong();
        // The daily chest is opened first.
        Host.StepUntil(() =>
        {
            // The question is looked for first, so that Escape closes other popups but not the
            // question itself.
            if (!IsShown(Question) && PopupManager.Instance!.IsPopupOpen)
                Host.PressKey(Key.Escape);
            return IsShown(Question);
        });
        Host.Step(40);
        Host.Click(Host.Find("Buttons").Find(button)!.Rect!.WorldMiddle);
        Host.StepUntil(() => RouterSingleton.CurrentUrl.StartsWith(address, StringComparison.Ordinal));
        // The same event comes again after the choice, and the question must not return.
        Report("karaoke_end_screen");
        RouterSingleton.PushUrl("home/");
        WaitForWorkflows();
        Assert.False(IsShown(Question));
    }

    [Theory]
    [InlineData("Noa")]
    [InlineData("Ada Player")]
    public void PraisesTheThirdSongAndSuggestsASlowerTempo(string learner)
    {
        Open();
        // The praise contains no name, so it must read the same for both learners, with or without
        // a space in their names.
        Wait(ServiceManager.GetInstance<IAuthenticatedUser>()!.SetDisplayNameAsync(learner));
        Host.StepUntil(() => AreWorkflowsLoaded);
        for (var i = 1; i <= 3; i++)
        {
            // On the third pass two songs have been reported, and the praise must still be
            // missing.
            Assert.False(IsShown(Praise));
            Report("karaoke_end_screen");
            Report("player_exited");
        }

        // The workflow must already wait for this event.
        Host.StepUntil(() =>
        {
            if (!IsShown(Praise))
                Report("player_exited");
            return IsShown(Praise);
        });
        for (var i = 0; i < 5; i++)
            Report("pause");
        // The first letter is left out, so that it may be a capital or not, and any text may stand
        // before it.
        Host.StepUntil(() => Host.Stage.Scenes.FindAll<TextLabel>().Exists(
            static t => t.Text.EndsWith("lide the tempo to the left.", StringComparison.Ordinal)));
    }

    [Fact]
    public void GreetsTheLearnerAfterTwoDaysAway()
    {
        using var cloud = OpenWithCloudAtTestTime();
        // A page other than home, so that the address at the end shows that the learner was led
        // there.
        RouterSingleton.PushUrl("streak/");
        WaitForWorkflows(cloud);
        // The second number is the total so far, not the number of new notices. After 1.5 days
        // there is none, after 2.5 days one, and after 5.5 days still one.
        foreach (var (days, notices) in new[] { (1.5, 0), (1, 1), (3, 1) })
        {
            PassDays(cloud, days);
            Assert.Equal(notices, Greetings);
        }

        Assert.StartsWith("home/", RouterSingleton.CurrentUrl);
        // Ends the application while its cloud still exists, since the cloud is disposed of when
        // the method returns.
        Host.Stage.Dispose();
    }

    /// <summary>The window stays open for days, and no song is played.</summary>
    [Fact]
    public void DoesNotGreetDailyLearnersAndKeepsTheirPage()
    {
        const string practice = "practice/chord/m1?chords=C";
        using var cloud = OpenWithCloudAtTestTime();
        // Pages are opened once a day, so four days pass in all, but no more than one without a
        // visit.
        for (var day = 0; day < 4; day++)
        {
            RouterSingleton.PushUrl("practicepage/");
            RouterSingleton.PushUrl(practice);
            WaitForWorkflows(cloud);
            PassDays(cloud, 1);
        }

        Assert.Equal((0, practice), (Greetings, RouterSingleton.CurrentUrl));
        // Three days without a visit do bring the greeting, but this time the practice page stays
        // open.
        PassDays(cloud, 3);
        Assert.Equal((1, practice), (Greetings, RouterSingleton.CurrentUrl));
        // Going back leads home, not to the practicepage/ entries that were pushed before.
        RouterSingleton.GoBack();
        Host.StepUntil(static () => RouterSingleton.CurrentUrl.StartsWith("home/"));
        Host.Stage.Dispose();
    }

    private int Greetings => Host.Notifications.Count(static notice => notice.Title == "Where were we?");

    /// <summary>
    /// The caller owns the cloud and has to dispose of it. Requests are directed to it before
    /// Startup.Begin, so that the application already meets it while starting.
    /// </summary>
    private Cloud OpenWithCloudAtTestTime()
    {
        Cloud cloud = new(new(Path.Combine(Host.Folders.Data, "away.db"), Host.Folders.Data)
        {
            ContentFolder = Host.Folders.Content, Time = Host.Time,
        });
        NetworkResource.CreateClient = timeout => cloud.Web.CreateClient(timeout);
        Wait(cloud.Configuration.PublishAsync("t3_template_onboarding_rc", ""));
        Startup.Begin(Host.Stage, cloud);
        Host.StepUntil(() => IsOpen && AreWorkflowsLoaded);
        WaitForWorkflows(cloud);
        return cloud;
    }

    private void PassDays(Cloud cloud, double days)
    {
        Host.Time.Advance(TimeSpan.FromDays(days));
        // The cloud must be ready first, or the application would start without it.
        Wait(cloud.SettleAsync());
        WaitForWorkflows(cloud);
    }

    [Theory]
    [InlineData(true, "on", true)]
    [InlineData(false, "on", false)]
    [InlineData(true, "", false)]
    public void AsksOnlyTestersAndOnlyIfFeedbackIsEnabled(bool isTester, string setting, bool isAsked)
    {
        Wait(Cloud.Configuration.PublishAsync("tester_feedback", setting));
        Open();
        Host.StepUntil(() => AreWorkflowsLoaded);
        var graph = Cloud.Workflows.Root.Child("tov/v1/flows/tester-feedback");
        // The list of testers holds the current user alone. In the second case it isn't published,
        // so the setting by itself must not be enough.
        if (isTester)
            Wait(graph.Child("deploy/testers").PublishAsync(new[] { Cloud.Accounts.CurrentUser!.Uid }));
        WaitForWorkflows();
        Report("player_exited");
        // Report has already given the workflows their time to answer, so a missing question can
        // be checked at once.
        if (isAsked)
            Host.StepUntil(() => IsShown("How did it go?"));
        else
            Assert.False(IsShown("How did it go?"));
    }

    /// <summary>Presses "Play", and opens the song's page.</summary>
    private void PlaySong()
    {
        // With consent given and the tutorial marked as shown, neither stands between the page and
        // "Play".
        Host.Stage.MicrophoneConsent.IsGiven = true;
        Tirro.Model.CoreModelLocator.CoreModel.Swap(static model => model with
        {
            TirrookeData = model.TirrookeData with { TutorialShown = true },
        });
        RouterSingleton.PushUrl("karaoke/101/player/");
        Host.StepUntil(() =>
            Host.Stage.Scenes.Find<TirrookeViewContent>() is { TransportControl.IsLoading: false });
        Host.Step(20);
        Host.Click("Play");
        Host.StepQuicklyUntil(() => Host.Stage.Scenes.Find<TirrookeViewContent>()!.TransportControl!.Transporting);
        Host.SkimSong();
        Host.Step(60);
        Host.Click("Nailed it, start to finish");
        Host.Step(60);
        // The workflow must already wait for the next page.
        Host.StepUntil(static () =>
            ServiceManager.GetInstance<WorkflowVirtualMachine>()!.EventFiberCallbacks["select"].Any());
        RouterSingleton.GoBack();
    }

    private void Report(string action)
    {
        Analytics.Track("player", "action", action);
        WaitForWorkflows();
    }

    /// <summary>Waits until workflows have exchanged their messages with the cloud.</summary>
    private void WaitForWorkflows(Cloud? cloud = null)
    {
        // An answer may cause another message, so one exchange isn't enough. The number of rounds
        // is fixed, because a test that expects nothing to happen has no condition to wait for.
        for (var i = 0; i < 20; i++)
        {
            Host.Step(3);
            Wait((cloud ?? Cloud).SettleAsync());
            // Lets the tasks of the thread pool run, which the cloud doesn't wait for.
            Wait(Task.Run(static () => Thread.Sleep(2)));
        }
    }
}
