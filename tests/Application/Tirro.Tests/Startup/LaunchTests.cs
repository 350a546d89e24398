/*
 * Starts the whole program and checks what it opens first: the onboarding, a configured page, or
 * the page of a link or message. Tests publish configuration and set preferences before
 * Startup.Begin or Open, because the start makes its choice from them. They then step frames until
 * the welcome or the opened program appears, and compare the router's bookmark, which lists the
 * current page first and home last. The constructor serves one onboarding template, which the
 * tests end through its Dismissible.
 */
using Backend;
using Modules.Content.Music;
using Modules.Init;
using Orvo.Music.Instrument;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Tests;

public sealed class LaunchTests : ApplicationTest
{
    /// <summary>
    /// Is 1 from the moment the onboarding is shown until it is finished, then 0.
    /// </summary>
    private const string Onboarding = "Tirro.Model.TirroLogic#PendingOnboarding";
    /// <summary>
    /// A stored version makes the start an ordinary one and not a first launch.
    /// </summary>
    private const string Version = "Orvo.Usage.UsageManager.InstalledVersion";

    /// <summary>
    /// Builds an object named Welcome with a Dismissible, which is what the Welcome property looks
    /// for.
    /// </summary>
    private const string Template = """
        <welcome>
          <components><Dismissible assembly="Orvo" as="End" /></components>
          <content><Welcome End.="" /></content>
          <assets />
        </welcome>
        """;

    /// <summary>
    /// Answers for welcome.xml only. A test that names another template gets the welcome only if
    /// something leads from that template to this one.
    /// </summary>
    public LaunchTests() => Cloud.Web.Interceptor = static request => Task.FromResult(
        request.RequestUri?.AbsolutePath == "/templates/welcome.xml"
            ? new HttpResponseMessage { Content = new StringContent(Template) }
            : null);

    /// <summary>
    /// Searches the stage at every use, so it can serve as a condition for StepUntil; null means
    /// that the onboarding isn't shown.
    /// </summary>
    private Dismissible? Welcome => Host.Stage.Scenes.Find("Welcome")?.Get<Dismissible>();

    private int PendingOnboarding => Host.Stage.Preferences.GetInt(Onboarding);

    private void Publish(string key, string value) => Wait(Cloud.Configuration.PublishAsync(key, value));

    [Fact]
    public void ShowsTheOnboardingOnceToANewLearner()
    {
        Publish("t3_template_onboarding_rc", "welcome.xml");
        Startup.Begin(Host.Stage, Cloud);
        Host.StepUntil(() => Welcome is not null);
        // The onboarding runs over the splash and is already noted as pending, so a program killed
        // now would show it again.
        Assert.Equal((true, 1), (IsLoaded("Splash"), PendingOnboarding));
        Host.Pause();
        // An hour away from the program must not remove the onboarding: the Dismiss below needs it
        // to be there still.
        Host.Time.Advance(TimeSpan.FromMinutes(61));
        Host.Resume();
        Host.Step(120);
        Welcome!.Dismiss("done");
        Host.StepUntil(() => IsOpen);
        Host.Step(120);
        Assert.False(PopupManager.Instance!.IsPopupOpen);
        Assert.Equal((0, "home/"), (PendingOnboarding, RouterSingleton.CurrentUrl));
    }

    [Fact]
    public void LeavingTheAccountPageReturnsToTheOnboarding()
    {
        Publish("t3_template_onboarding_rc", "welcome.xml");
        Startup.Begin(Host.Stage, Cloud);
        Host.StepUntil(() => Welcome is not null);
        // This answer leaves the onboarding for the login page without finishing it, so the
        // pending mark stays 1.
        Welcome!.Dismiss(Shell.OnboardingLauncher.HasAccountAnswer);
        Host.StepUntil(() => IsOpen);
        Host.Pause();
        Host.Time.Advance(TimeSpan.FromMinutes(61));
        Host.Resume();
        Host.Step(60);
        Assert.Equal((1, "account/loginEmail"), (PendingOnboarding, RouterSingleton.CurrentUrl));
        // Going back without signing in has to show the onboarding again, and only its proper end
        // clears the mark.
        RouterSingleton.GoBack();
        Host.StepUntil(() => Welcome is not null);
        Welcome!.Dismiss("done");
        Host.Step(120);
        Assert.False(PopupManager.Instance!.IsPopupOpen);
        Assert.Equal((0, "home/"), (PendingOnboarding, RouterSingleton.CurrentUrl));
    }

    /// <summary>
    /// Both rows have an installed version, so the pending mark alone decides whether the welcome
    /// appears.
    /// </summary>
    [Theory]
    [InlineData(0, false)]
    [InlineData(1, true)]
    public void ShowsAnInterruptedOnboardingAgain(int pending, bool isWelcomed)
    {
        Publish("t3_template_onboarding_rc", "welcome.xml");
        Host.Stage.Preferences.Set(Version, "1.0.0");
        Host.Stage.Preferences.Set(Onboarding, pending);
        Startup.Begin(Host.Stage, Cloud);
        Host.StepUntil(() => IsOpen || Welcome is not null);
        Assert.Equal(isWelcomed, Welcome is not null);
    }

    /// <summary>
    /// The first row gets its page from the configuration for beginners, the second from the answer
    /// itself. The third differs only in its first letter, which shows that answers are compared
    /// with their case.
    /// </summary>
    [Theory]
    [InlineData("user_skill_level", "I'm new to ukulele", "settings/ home/")]
    [InlineData("mainfocus", "Tune my ukulele", "tune/?hide_navigation=True home/")]
    [InlineData("mainfocus", "tune my ukulele", "home/")]
    public void TheAnswersOfTheOnboardingSelectTheFirstPage(string question, string answer, string history)
    {
        Publish("t3_template_onboarding_rc", "welcome.xml");
        Publish("t3_first_page_beginners", "settings/");
        Publish("t3_exp_funnel5", "true");
        Startup.Begin(Host.Stage, Cloud);
        Host.StepUntil(() => Welcome is not null);
        UserProps.SetUserProperty(question, answer);
        Host.Step();
        Welcome!.Dismiss("done");
        Host.StepUntil(() => TirroLogic.Instance!.AppReadyPromise.IsResolved);
        Assert.Equal(history, string.Join(' ', RouterSingleton.Bookmark));
    }

    /// <summary>
    /// Pages are separated by commas and opened in turn, so the last one ends on top:
    /// "settings/,tune/" gives tune, then settings, then home. An unknown page or an empty text
    /// leaves only home.
    /// </summary>
    [Theory]
    [InlineData("settings/,tune/", "tune/ settings/ home/")]
    [InlineData("nowhere/", "home/")]
    [InlineData("", "home/")]
    public void TheConfigurationSelectsTheFirstPages(string pages, string history)
    {
        Publish("t3_onboarding_first_page", pages);
        Open();
        Assert.Equal(history, string.Join(' ', RouterSingleton.Bookmark));
    }

    [Fact]
    public void TheSongsLoadAsSoonAsTheCountryIsKnown()
    {
        var isUnknown = true;
        // Keeps the constructor's interceptor for all other requests.
        var original = Cloud.Web.Interceptor!;
        Cloud.Web.Interceptor = request => isUnknown && request.RequestUri?.Host == CloudHosts.Country
            ? throw new HttpRequestException("There is no network.") : original(request);
        // The program has to open even though the country can't be found out.
        Open();
        // Waits for a failed attempt before the network returns; otherwise the first request might
        // succeed and nothing would be tested.
        Host.StepUntil(() => Host.Log.Any(static line => line.Text.Contains("RequestInfo failed")));
        isUnknown = false;
        Host.StepUntil(static () => ServiceManager.GetInstance<IMusicContentService>() is not null);
    }

    /// <summary>
    /// Only the last link counts: settings followed by tune leaves tune above home, and settings
    /// followed by an unknown page leaves just home. Text that isn't a link at all must not stop
    /// the start.
    /// </summary>
    [Theory]
    [InlineData("settings/", "tune/", "tune/ home/")]
    [InlineData("settings/", "nowhere/", "home/")]
    [InlineData("%%%?instrument=&onboarding=", "http://[", "home/")]
    [InlineData("settings/", "event/button_try", "home/")]
    public void OpensWaitingLinksInOrder(string first, string second, string history)
    {
        Startup.Begin(Host.Stage, Cloud);
        TirroDynamicLinkHandler.OnDynamicLinkActivated(first);
        // The second link may put another promise in its place. Both must resolve, or whoever
        // waits for the first would wait forever.
        var earlier = TirroDynamicLinkHandler.DynamicLinkReadyPromise;
        TirroDynamicLinkHandler.OnDynamicLinkActivated(second);
        Host.StepUntil(() => IsOpen);
        Assert.Equal((true, true), (earlier.IsResolved, TirroDynamicLinkHandler.DynamicLinkReadyPromise.IsResolved));
        Assert.Equal(history, string.Join(' ', RouterSingleton.Bookmark));
        // The pattern binds tighter than the equality, so this compares two truths: the practice
        // card is there exactly if the history is only home.
        Host.StepUntil(() => history == "home/" == Host.Stage.Scenes.Find("Today's practice") is not null);
    }

    /// <summary>
    /// A token works once and only while nobody is signed in. The second row uses it up beforehand,
    /// and the third already has a user, who must not be replaced.
    /// </summary>
    [Theory]
    [InlineData(true, false)]
    [InlineData(false, false)]
    [InlineData(true, true)]
    public void ALinkWithAValidTokenSignsInIfNobodyIs(bool isGood, bool isSomebody)
    {
        if (isSomebody)
            Wait(Cloud.Accounts.SignInAnonymouslyAsync());
        using Cloud other = new(new(Cloud.Options.Location, Path.Combine(Host.Folders.Data, "other")));
        var noa = Wait(other.Accounts.CreateUserAsync(new("noa@example.org", "four strings")));
        var token = (string)Wait(other.Functions.CallAsync("authentication_getToken", [new("uid", noa.Uid)]))["token"];
        // Signing in elsewhere consumes the token, so the link below carries one that was valid
        // before.
        if (!isGood)
            Wait(other.Accounts.SignInWithCustomTokenAsync(token));
        Host.Program = Host.Program with { LaunchLink = "tirro://login-token/" + token };
        Open();
        var isFollowed = isGood && !isSomebody;
        // Waits for the expected outcome, and the steps after it give the opposite one time to
        // show up.
        Host.StepUntil(() => isFollowed ? IsNoa() : IsRefused());
        Host.Step(60);
        Assert.Equal((isFollowed, !isFollowed, "home/"), (IsNoa(), IsRefused(), RouterSingleton.CurrentUrl));
        // Whoever reads the log could otherwise sign in with the token.
        Assert.DoesNotContain(Host.Log, line => line.Text.Contains(token));

        bool IsNoa() => Cloud.Accounts.CurrentUser?.Uid == noa.Uid;

        bool IsRefused() =>
            Host.Stage.Scenes.FindAll<TextLabel>().Exists(static l => l.Text.StartsWith("This link can't"));
    }

    /// <summary>The link arrives while the application is starting.</summary>
    [Fact]
    public void OpensALinkReceivedBeforeTheStart()
    {
        Host.OpenLink("tirro://settings/");
        Host.Step();
        Open();
        Host.StepUntil(static () => RouterSingleton.CurrentUrl.StartsWith("settings/"));
    }

    /// <summary>
    /// A known instrument doesn't rescue a link whose page is refused: the message appears and home
    /// stays open.
    /// </summary>
    [Theory]
    [InlineData("tirro://nowhere/")]
    [InlineData("tirro://nowhere/?instrument=ukulele")]
    [InlineData("tirro:///Developer?instrument=ukulele")]
    public void ReportsAnInvalidLink(string link)
    {
        Open();
        Host.OpenLink(link);
        Host.StepUntil(() => Host.Stage.Scenes.FindAll<TextLabel>().Any(l => l.Text.StartsWith("This link can't")));
        Assert.Equal("home/", RouterSingleton.CurrentUrl);
    }

    /// <summary>
    /// Low G suits a plain ukulele and is kept, while baritone doesn't and becomes standard. A type
    /// in the link wins over the current tuning, and the baritone instrument brings its own.
    /// </summary>
    [Theory]
    [InlineData("ukulele", TuningType.LowG, TuningType.LowG)]
    [InlineData("ukulele", TuningType.Baritone, TuningType.Standard)]
    [InlineData("ukulele&type=D", TuningType.LowG, TuningType.D)]
    [InlineData("ukuleleBaritone", TuningType.LowG, TuningType.Baritone)]
    public void ALinkForAnInstrumentKeepsASuitableTuning(string instrument, TuningType before, TuningType after)
    {
        Open("home/", model => model with { InstrumentDefinitionData = new(before) });
        Host.OpenLink("tirro://settings/?instrument=" + instrument);
        Host.StepUntil(static () => RouterSingleton.CurrentUrl.StartsWith("settings/"));
        Assert.Equal(after, CoreModelLocator.CoreModel.Value.InstrumentDefinitionData.UkuleleTuning);
    }

    [Fact]
    public void BackReturnsToThePageOfALink()
    {
        Open();
        Host.OpenLink("tirro://streak/");
        Host.StepUntil(static () => RouterSingleton.CurrentUrl.StartsWith("streak/"));
        // Puts a page above the one from the link, so the first step back must reach streak and
        // the second home.
        RouterSingleton.PushUrl("settings/");
        Host.Step(60);
        RouterSingleton.GoBack();
        Host.Step(60);
        Assert.StartsWith("streak/", RouterSingleton.CurrentUrl);
        RouterSingleton.GoBack();
        Host.Step(60);
        Assert.Equal("home/", RouterSingleton.CurrentUrl);
    }

    [Fact]
    public void TheConfigurationCanRedirectATemplate()
    {
        // Nothing here serves onboarding.xml, so the welcome can appear only through the redirect
        // to welcome.xml.
        Publish("t3_template_onboarding_rc", "onboarding.xml");
        Publish("t3_redirect_templates", """{"onboarding.xml": "welcome.xml"}""");
        Startup.Begin(Host.Stage, Cloud);
        Host.StepUntil(() => Welcome is not null);
    }

    /// <summary>A learner who isn't new only sees the link's page, not its onboarding.</summary>
    [Theory]
    [InlineData(null, true)]
    [InlineData("1.0.0", false)]
    public void ALinkCanSelectTheOnboarding(string? installed, bool isWelcomed)
    {
        // The configured template isn't served here, so a welcome proves that the link's choice
        // came first.
        Publish("t3_template_onboarding_rc", "onboarding.xml");
        if (installed is not null)
            Host.Stage.Preferences.Set(Version, installed);
        Host.Program = Host.Program with { LaunchLink = "tirro://settings/?onboarding=welcome.xml" };
        Startup.Begin(Host.Stage, Cloud);
        Host.StepUntil(() => IsOpen || Welcome is not null);
        Assert.Equal(isWelcomed, Welcome is not null);
        Welcome?.Dismiss("done");
        Host.StepUntil(() => IsOpen);
        // For a new learner the link only selects the onboarding, and its page isn't opened
        // afterwards. Anyone else lands on settings.
        Assert.Equal(!isWelcomed, RouterSingleton.CurrentUrl.StartsWith("settings/", StringComparison.Ordinal));
    }

    /// <summary>A message that arrived before the start decides the first page. Later ones open their page at
    /// once.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AMessageOpensItsPage(bool hasWaited)
    {
        // The message is sent either to the running program or before the start, which then finds
        // it waiting.
        if (!hasWaited)
            Open();
        CloudMessage message = new("Practise", null, new Dictionary<string, string>
        {
            ["url"] = "settings/", ["icon"] = "flame",
        });
        Wait(Cloud.Messaging.SendAsync(Wait(Cloud.Messaging.GetTokenAsync()), message));
        if (hasWaited)
            Open();
        Host.WaitFor("About Tirro");
        Host.Step(60);
        // Home must lie below the message's page in both cases, also if that page was the first to
        // open.
        RouterSingleton.GoBack();
        Host.WaitFor("Today's practice");
        // Exactly one record may match, so a message that waited for the start must not be counted
        // twice.
        Assert.Single(Wait(Cloud.Recorder.ReadAsync(1000)), static record =>
            record.Name == "cloud_message_receive" && record.Parameters["notification_title"].AsText == "Practise"
                && record.Parameters["link"].AsText == "settings/"
                && record.Parameters["notification_icon"].AsText == "flame"
                && record.Parameters["id"].AsText.Length > 0);
    }
}
