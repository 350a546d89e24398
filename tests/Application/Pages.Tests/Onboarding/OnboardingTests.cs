/*
 * Runs the packaged onboarding in the whole application against a simulated cloud. The constructor
 * publishes the configuration before a test calls Startup.Begin, and tests that need other
 * settings publish them before that call as well. Click then walks through the pages by the names
 * of their buttons, and the results are read from the user properties, the instrument in the core
 * model and the current address. SignUpAfterTheQuestions and LogOut bring the application to the
 * state that the tests about a change of learner start from.
 */
using Backend;
using Orvo.Music.Instrument;
using Orvo.UI.Visual;
using Tirro.Accounts;
using Tirro.Model;
using Tirro.Onboarding;
using Tirro.Shell;

namespace Pages.Tests;

/// <summary>The packaged onboarding in the running application.</summary>
public sealed class OnboardingTests : ApplicationTest
{
    private const int TransitionFrames = 40;
    private const string Address = "noa@example.org";
    private const string Password = "four strings";

    public OnboardingTests() => Wait(Cloud.Configuration.PublishAsync("t3_template_onboarding_rc", "onboarding.xml"));

    private string? PageName => Host.Find("Onboarding").Get<OnboardingWithPermissions>()?.PageName;

    private bool IsOnboardingShown => Host.Stage.Scenes.Find("Onboarding") is not null;

    /// <summary>
    /// Waits for the object to exist and afterwards steps 40 frames, so that the page change it may
    /// cause is over. Tests that want to interrupt a change call Host.Click instead, which leaves
    /// out both waits.
    /// </summary>
    private void Click(string name)
    {
        Host.StepUntil(() => Host.Stage.Scenes.Find(name) is not null);
        Host.Click(name);
        Host.Step(TransitionFrames);
    }

    /// <summary>
    /// Null means that no answer is stored, which tests use to check that one was cleared.
    /// </summary>
    private static string? Answer(string key) => UserProps.TryGetUserProperty(key, out var answer) ? answer : null;

    private static TuningType Tuning() => CoreModelLocator.CoreModel.Value.InstrumentDefinitionData.UkuleleTuning;

    [Fact]
    public void StoresTheAnswers()
    {
        Startup.Begin(Host.Stage, Cloud);
        Click("Let's begin");
        Click("Baritone");
        Click("New");
        // With nothing chosen on this page yet, it can't be left.
        Assert.True(Host.Find("Continue").Get<SimpleButtonGradient>()!.Disabled);
        Click("Tuner");
        Click("Songs");
        // The second click takes Songs back, so only the tuner is stored as the main focus. Rock
        // and Pop both stay and are joined with a comma.
        Click("Songs");
        Click("Continue");
        Click("Rock");
        Click("Pop");
        Click("Continue");
        // The last page still has to be confirmed, here by the Enter key instead of its button.
        Assert.False(IsOpen);
        Host.PressKey(Key.Enter);
        Host.StepUntil(() => IsOpen);
        Assert.Equal(
            ("I'm new to ukulele", "Tune my ukulele", "Rock,Pop", TuningType.Baritone),
            (Answer("user_skill_level"), Answer("mainfocus"), Answer("song_genre"),
            CoreModelLocator.CoreModel.Value.InstrumentDefinitionData.UkuleleTuning));
    }

    [Fact]
    public void LeavingTheAccountPageReturnsToTheOnboarding()
    {
        Startup.Begin(Host.Stage, Cloud);
        // The second round checks that the onboarding still reacts to the account page after it
        // has been left and shown again.
        for (var i = 0; i < 2; i++)
        {
            Click("I have an account");
            Host.StepUntil(() => IsOpen && RouterSingleton.CurrentUrl.StartsWith("account/"));
            // Links that only report an event or open something above the page don't close it.
            RouterSingleton.Route("event/button_looked_around");
            Host.Step(4 * TransitionFrames);
            Assert.False(IsOnboardingShown);
            Host.PressKey(Key.Escape);
        }

        Click("Let's begin");
        Assert.Equal("Instrument", PageName);
    }

    [Theory]
    [InlineData("Sign up", true)]
    [InlineData("Log in", false)]
    public void SkipsTheQuestionsForAnExistingAccount(string button, bool isNewAccount)
    {
        // A second cloud client at the same location, but with its own data folder, creates the
        // account as another device would. It is disposed before the application starts, so this
        // device knows nothing of the account until the login.
        using (Cloud other = new(new(Cloud.Options.Location, Path.Combine(Host.Folders.Data, "other"))))
        {
            if (!isNewAccount)
                Wait(other.Accounts.CreateUserAsync(new(Address, Password)));
        }

        Startup.Begin(Host.Stage, Cloud);
        Click("I have an account");
        Host.StepUntil(() => IsOpen && RouterSingleton.CurrentUrl.StartsWith("account/"));
        Click(button);
        ReplaceText("Email", Address);
        ReplaceText("Password", Password);
        Host.PressKey(Key.Enter);
        Host.StepUntil(() => Cloud.Accounts.CurrentUser is { Email: Address });
        Host.Step(4 * TransitionFrames);
        // Leaves the account page by going home. A learner who logged in is asked nothing, while a
        // new account gets the onboarding again.
        RouterSingleton.PushUrl("home/");
        if (!isNewAccount)
        {
            Host.Step(4 * TransitionFrames);
            Assert.False(IsOnboardingShown);
            return;
        }

        Host.StepUntil(() => IsOnboardingShown);
        // The learner has an account by now, so the same button closes the onboarding and the
        // address stays at home/ instead of changing to the account page.
        Click("I have an account");
        Host.Step(4 * TransitionFrames);
        Assert.Equal((false, "home/"), (IsOnboardingShown, RouterSingleton.CurrentUrl));
    }

    /// <summary>The next learner may never have been asked.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AsksTheNextLearnerAfterALogOut(bool isOffline)
    {
        SignUpAfterTheQuestions("Baritone");
        Cloud.SimulatesOffline = isOffline;
        // Waits for the connection to match the case: until it is lost if offline, otherwise until
        // it is there.
        Host.StepUntil(() => Cloud.IsConnected != isOffline);
        LogOut();
        Click("Let's begin");
        // The Baritone of the previous learner must be gone from the model and from the user
        // properties.
        Assert.Equal((TuningType.Standard, null), (Tuning(), Answer("instrument")));
        Click("LowG");
        Host.Step(4 * TransitionFrames);
        Assert.Equal(TuningType.LowG, Tuning());
        // The onboarding isn't finished yet, and the preference keeps that fact on the device.
        Assert.Equal(1, Host.Stage.Preferences.GetInt(OnboardingLauncher.PendingKey));
        Cloud.SimulatesOffline = false;
        Host.StepUntil(static () => CoreModelLocator.CoreModel.Value.ProfileLoaded);
        // Checked again after the profile has loaded, because loading could replace the answer
        // given before it.
        Assert.Equal(TuningType.LowG, Tuning());
    }

    [Fact]
    public void WhoLogsInAgainAfterALogOutIsAskedNothing()
    {
        SignUpAfterTheQuestions("Baritone");
        LogOut();
        Click("I have an account");
        Host.StepUntil(static () => RouterSingleton.CurrentUrl == "account/loginEmail");
        ReplaceText("Email", Address);
        ReplaceText("Password", Password);
        Host.PressKey(Key.Enter);
        // The test never chooses Baritone after the log out, so its return shows that the data of
        // the account has arrived.
        Host.StepUntil(static () => Tuning() == TuningType.Baritone && RouterSingleton.CurrentUrl == "home/");
        // The onboarding would need some frames to appear, so its absence only counts after a long
        // wait.
        Host.Step(8 * TransitionFrames);
        Assert.False(IsOnboardingShown);
        Assert.Equal(0, Host.Stage.Preferences.GetInt(OnboardingLauncher.PendingKey));
    }

    /// <summary>
    /// Answers the instrument and the level, skips the two other questions and only then signs up,
    /// so the answers exist before the account does. It signs up through the controller, without
    /// the account page, and returns once the cloud reports the new user.
    /// </summary>
    private void SignUpAfterTheQuestions(string instrument)
    {
        Startup.Begin(Host.Stage, Cloud);
        foreach (var answer in new[] { "Let's begin", instrument, "Some", "Skip this question", "Skip this question" })
            Click(answer);
        Click("Start playing");
        Host.StepUntil(() => IsOpen);
        AuthenticationController.Instance.SignUp(Address, Password);
        Host.StepUntil(() => Cloud.Accounts.CurrentUser is { Email: Address });
        Host.Step(TransitionFrames);
    }

    private void LogOut()
    {
        AuthenticationController.Instance.LogOut();
        Host.StepUntil(() => IsOnboardingShown);
        // Holds both without a user and with one that has no email address.
        Assert.Null(Cloud.Accounts.CurrentUser?.Email);
    }

    [Fact]
    public void TheLastOfSeveralQuickAnswersCounts()
    {
        Startup.Begin(Host.Stage, Cloud);
        Click("Let's begin");
        Click("I'm not sure");
        // No frame is stepped between these clicks, so all of them arrive before the page changes.
        // The repeated click on Some must not take the answer back, and three clicks must still
        // move on by one page only.
        Host.Click("New");
        Host.Click("Some");
        Host.Click("Some");
        Host.Step(TransitionFrames);
        Assert.Equal(("Focus", "I've played a little bit"), (PageName, Answer("user_skill_level")));
        Host.PressKey(Key.Escape);
        Host.Step(TransitionFrames);
        // The answer is still selected after going back, so Continue is enabled and leads to Focus
        // again.
        Click("Continue");
        Assert.Equal("Focus", PageName);
    }

    [Theory]
    [InlineData(892, 412)]
    [InlineData(280, 280)]
    public void TheContinueButtonIsVisibleInSmallWindows(int width, int height)
    {
        Host.Resize(width, height);
        Startup.Begin(Host.Stage, Cloud);
        foreach (var (button, answers) in new[]
        {
            ("Let's begin", Array.Empty<string>()), ("Continue", ["New", "Songs"]), ("Continue", ["Rock"]),
            ("Start playing", []),
        })
        {
            foreach (var answer in answers)
                Choose(answer);
            Host.StepUntil(() => Host.Stage.Scenes.Find(button) is not null);
            Host.Step(TransitionFrames);
            // The middle of the button must be at least 20 from the upper and lower edges: between
            // 20 and 260 in a window 280 high.
            Assert.InRange(Host.Find(button).Rect.WorldMiddle.Y, 20, height - 20);
            Host.Click(button);
            Host.Step(TransitionFrames);
            if (button == "Let's begin")
                Choose("I'm not sure");
        }

        // These buttons may have to be scrolled into view.
        void Choose(string name)
        {
            Host.StepUntil(() => Host.Stage.Scenes.Find(name) is not null);
            // Raises the event directly, since a click at the position of a button outside the
            // window wouldn't reach it.
            Host.Find(name).GetBelow<SimpleButton>()!.OnClick.Raise();
            Host.Step(TransitionFrames);
        }
    }

    [Fact]
    public void GoingBackAllowsAnAnswerToBeCleared()
    {
        Startup.Begin(Host.Stage, Cloud);
        Click("Let's begin");
        Click("Baritone");
        Assert.Equal((TuningType.Baritone, "Baritone"), (Tuning(), Answer("instrument")));
        var next = PageName;
        Host.IsFullScreen = true;
        // In full screen the first Escape only leaves full screen, and the page stays. The second
        // one goes back.
        Host.PressKey(Key.Escape);
        Host.Step(TransitionFrames);
        Assert.Equal((false, next), (Host.IsFullScreen, PageName));
        Host.PressKey(Key.Escape);
        Host.Step(TransitionFrames);
        Click("I'm not sure");
        Assert.Equal((TuningType.Standard, null), (Tuning(), Answer("instrument")));
    }

    [Fact]
    public void ClearsAnAnswerGivenBeforeARestart()
    {
        Startup.Begin(Host.Stage, Cloud);
        Click("Let's begin");
        // Writes the tuning straight into the model, without a click, so the page has no choice of
        // its own to take back and must reset what it finds there.
        CoreModelLocator.CoreModel.CursorInstrumentDefinitionData().Swap(_ => new(TuningType.Baritone));
        Click("I'm not sure");
        Assert.Equal(TuningType.Standard, Tuning());
    }

    [Fact]
    public void TicksTheAnswersGivenBeforeARestart()
    {
        Startup.Begin(Host.Stage, Cloud);
        Click("Let's begin");
        // The properties are set while the instrument page is still shown, before the pages that
        // tick them are opened.
        UserProps.SetUserProperty("user_skill_level", "I've played a little bit");
        UserProps.SetUserProperty("mainfocus", "Chord,Ear");
        Click("I'm not sure");
        Assert.Equal("I've played a little bit", Assert.Single(SelectedAnswers()));
        Host.Step(TransitionFrames);
        // A restored answer must not move on by itself as a clicked one does, so the page is still
        // Level after more frames.
        Assert.Equal("Level", PageName);
        Click("Continue");
        // The stored text "Chord,Ear" is split at the comma and selects two buttons.
        Assert.Equal(["Chord", "Ear"], SelectedAnswers());

        IEnumerable<string> SelectedAnswers() => Host.Find(PageName!).GetAllBelow<OnboardingButton>()
            .Where(static answer => answer.IsSelected).Select(static answer => answer.TextValue);
    }

    [Fact]
    public void GoingBackDuringTheTransitionDiscardsTheAnswer()
    {
        Startup.Begin(Host.Stage, Cloud);
        Click("Let's begin");
        Click("I'm not sure");
        Host.Click("New");
        // Three frames are too few for the page change to end, so Escape arrives while the answer
        // is still on its way. It must lead back to Instrument and leave nothing stored.
        Host.Step(3);
        Host.PressKey(Key.Escape);
        Host.Step(2 * TransitionFrames);
        Assert.Equal(("Instrument", null), (PageName, Answer("user_skill_level")));
    }

    [Fact]
    public void ChoosingTheTunerSkipsTheOtherPages()
    {
        Wait(Cloud.Configuration.PublishAsync("t3_exp_funnel5", "true"));
        Startup.Begin(Host.Stage, Cloud);
        // With this setting, skipping the question after Tuner opens the application at the tuner,
        // and no "Start playing" is clicked.
        foreach (var next in new[] { "Let's begin", "LowG", "New", "Tuner", "Continue", "Skip this question" })
            Click(next);
        Host.StepUntil(() => IsOpen);
        Assert.StartsWith("tune/", RouterSingleton.CurrentUrl);
    }

    [Fact]
    public void StartsWithoutTheConfigurationIfItIsLate()
    {
        TaskCompletionSource configuration = new();
        // The fetch stays unanswered until the onboarding is shown, so the start can't have waited
        // for its result. Other calls get null and aren't held up.
        Cloud.Interceptor = call => call == nameof(RemoteConfiguration.FetchAsync) ? configuration.Task : null;
        Startup.Begin(Host.Stage, Cloud);
        Host.StepQuicklyUntil(() => IsOnboardingShown);
        configuration.SetResult();
    }

    [Fact]
    public void StartsDespiteAnInvalidSetting()
    {
        Wait(Cloud.Configuration.PublishAsync("t3_psc_rc_trigger_config", "app_launch"));
        Startup.Begin(Host.Stage, Cloud);
        Host.StepUntil(() => IsOnboardingShown);
    }

    [Fact]
    public void ShowsAPageOncePerProfile()
    {
        Wait(Cloud.Configuration.PublishAsync("t3_template_onboarding_rc", ""));
        Open();
        // The two calls run from left to right, each with a new pager and new objects. The second
        // pager therefore learns only from what is kept outside it that Once was shown, and starts
        // with Always.
        Assert.Equal(("Once", "Always"), (FirstPage(), FirstPage()));

        string? FirstPage()
        {
            SceneObject once = new("Once"), always = new("Always");
            OnboardingWithPermissions pager = new()
            {
                Pages =
                [
                    new() { ShowPageFor = OnboardingPageStatus.OncePerProfile, PageRoot = once },
                    new() { PageRoot = always },
                ],
            };
            Show(new SceneObject("Pages") { pager, once, always });
            Host.Step(2);
            return pager.PageName;
        }
    }

    /// <summary>
    /// An id or p parameter becomes part of the key: "lesson?collection=c&amp;id=7" gives
    /// "lesson/7". If both are there p wins and is decoded, so "a%2Fb" gives "chords/a/b", and the
    /// part after # is dropped. The player gets a final slash if it has none, while a lesson loses
    /// it.
    /// </summary>
    [Theory]
    [InlineData("lesson?collection=c&id=7", "lesson/7")]
    [InlineData("learn/module_1_2.json?day=2&collection=c", "learn/module_1_2.json")]
    [InlineData("chords#top?p=a%2Fb&id=1", "chords/a/b")]
    [InlineData("karaoke/101/player/?playlist=x&index=2", "karaoke/101/player/")]
    [InlineData("karaoke/101/player?push=true", "karaoke/101/player/")]
    [InlineData("lesson/1-5/?push=true", "lesson/1-5")]
    public void TheKeyOfAnAddressLeavesOutItsParameters(string address, string key) =>
        Assert.Equal(key, ContentVisitData.GetUrlKey(address));
}
