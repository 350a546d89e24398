/*
 * Drives the application as a learner would and checks the events that it reports. Most tests hand
 * AssertReported a page to begin on, a method that acts there, and the expected events with some
 * of their parameters. The methods wait between their actions, as the reports depend on pages and
 * accounts that need several steps. One test instead collects all records and searches them for
 * personal data.
 */
using Backend;
using Modules.Init;
using Orvo.Music.Instrument;
using Tirro.Accounts;
using Tirro.Learn;
using Tirro.Levels;
using Tirro.Model;
using Tirro.Shell;
using Tirro.Songs;
using Tirro.Tuner;

namespace Playing.Tests;

/// <summary>The events about the learner's choices and progress, which must not identify the learner.</summary>
public sealed class LearnerReportTests : ReportTest
{
    private const string Address = "quillon@example.org";
    private const string Password = "four strings";

    [Fact]
    public void EventsContainNoPersonalData()
    {
        List<string> externalRequests = [];
        Cloud.Web.Interceptor += request =>
        {
            // The comparison with true also covers a request without an address, where the result
            // is null. It is then listed as external.
            if (request.RequestUri?.Host.EndsWith(CloudHosts.Domain, StringComparison.Ordinal) != true)
                externalRequests.Add($"{request.RequestUri}");
            return Task.FromResult<HttpResponseMessage?>(null);
        };
        Begin();
        RouterSingleton.PushUrl("account/signupEmail");
        Host.Step(60);
        SignUp();
        Wait(ServiceManager.GetInstance<IAuthenticatedUser>()!.SetDisplayNameAsync("Zoë Quillon"));
        Host.Step(10);
        // Searches for the name in lower case, the address, a part of it and a whole sentence,
        // since masking only exact matches would let some of them through.
        foreach (var words in new[] { "zoë", Address, "quillon@exa", "songs for Zoë and Quillon" })
        {
            RouterSingleton.PushUrl("play/?q=" + Uri.EscapeDataString(words));
            Host.Step(40);
        }

        Host.OpenLink("tirro://account/resetPassword?code=4711abc");
        Host.Step(60);
        var home = Environment.GetFolderPath(Environment.SpecialFolder.UserProfile);
        // Puts address, home folder and name into one message, so that several kinds of masking
        // have to work on the same text.
        Log.Error($"{new string('-', 90)} {Address} can't write to {home}/Tirro, says Zoë Quillon.");
        Host.Step(10);
        var token = Wait(Cloud.Accounts.GetTokenAsync());
        var report = string.Join('\n', Records().Select(static record =>
            $"{record.Name} {record.Parameters.ToJson()} {record.Properties.ToJson()}"));
        // Shows that the message arrived and how it was masked: the folder as ~ and each name as
        // ***. Without this check, an empty report would pass the search below.
        Assert.Contains("can't write to ~/Tirro, says *** ***.", report);
        // The first name is searched for both plainly and as it is encoded in an address, because
        // the searches above were part of one.
        string[] secrets = ["zo\u00eb", "zo%C3%AB", "quillon", "example.org", Password, "4711abc", token, home];
        foreach (var secret in secrets)
            Assert.DoesNotContain(secret, report, StringComparison.OrdinalIgnoreCase);
        Assert.Empty(externalRequests);
    }

    [Fact]
    public void ReportsSigningUp() => AssertReported(
        "account/signupEmail", SignUp,
        "account_select type=email_signup provider=email_password phase=select",
        "account_credentials type=email_signup provider=email_password phase=credentials",
        "account_success type=email_signup provider=email_password phase=success");

    [Fact]
    public void ReportsAFailedLoginAndADeletedAccount() => AssertReported(
        "account/loginEmail", LogInAndDeleteAccount,
        "account_select type=email_login",
        "account_credentials type=email_login",
        "account_error type=email_login phase=failure error_code=5 error_message=No_user_found_with_this_email.",
        "account_select type=email_signup",
        "account_credentials type=email_signup",
        "account_success type=email_signup",
        "account_select type=delete_account provider=none",
        "account_success type=delete_account provider=none");

    private void LogInAndDeleteAccount()
    {
        // SignUp fills in whichever form is open. Here that is the login, which fails because the
        // account doesn't exist yet. The second call uses the same data on the page for new
        // accounts.
        SignUp();
        RouterSingleton.PushUrl("account/signupEmail");
        Host.Step(60);
        SignUp();
        RouterSingleton.PushUrl("account/deleteAccount");
        Host.Step(60);
        ReplaceText("Your password", Password);
        Submit();
        Host.Click("Delete it for good");
        // Waits for a user without an email address. No user at all would not match the pattern.
        Host.StepUntil(() => Cloud.Accounts.CurrentUser is { Email: null });
        Host.Step(60);
    }

    /// <summary>
    /// The days are listed from Sunday, so Mon and Wed are the second and the fourth value. Spaces
    /// within a value are written as underscores, because a space separates the parameters.
    /// </summary>
    [Fact]
    public void ReportsRemindersAndGoals() => AssertReported(
        "streak/reminders/", SetRemindersAndGoal,
        "practice_reminders value=False,_True,_False,_True,_False,_False,_False time=20",
        "daily_goals_set value=3",
        "song_hidden action=Song_Hide song_id=102_:_Mira_Holt_-_Amazing_Grace_–_Evening_Lamps");

    private void SetRemindersAndGoal()
    {
        foreach (var choice in new[] { "Mon", "Wed", "Save" })
        {
            Host.Click(choice);
            Host.Step(20);
        }

        RouterSingleton.PushUrl("streak/goal/");
        Host.Step(60);
        Host.Click("Keen");
        Host.Step(20);
        Host.Click("Save");
        // The menu opens without being awaited, so the loop below gives it time before the first
        // click.
        SongContextMenu.OpenContextMenu("102", null).LogErrors();
        // The same words are clicked twice, while the song is expected to be reported as hidden
        // once.
        for (var i = 0; i < 2; i++)
        {
            Host.Step(60);
            Host.Click("Hide this song");
        }

        Host.Step(20);
    }

    [Fact]
    public void ReportsACompletedModuleAndPractice() => AssertReported(
        "home/", CompleteModuleAndPractice,
        "streak_user_progression subtype=CompleteModuleChords",
        "progression_xp_gained category=Chords subtype=CompleteModuleChords value=40",
        "streak_user_progression subtype=CompleteUnit",
        "progression_xp_gained category=Routine subtype=CompleteUnit value=60",
        "daily_content_completed action=complete day=module_1_3",
        "streak_user_progression subtype=Jam",
        "progression_xp_gained category=Skill subtype=Jam value=20",
        "daily_goals_progressed value=2 complete_count=1",
        "practice_session_task_completed tasks_completed=1 learning_path_progress=3",
        "ukelevel_claimed subtype=Skill value=2");

    private void CompleteModuleAndPractice()
    {
        // The activities have to be loaded before the model changes.
        Host.StepUntil(static () => ActivityDataManager.Instance?.ActivityNodes is not null);
        // Completes the two modules before and lessons 1 to 6 of the third, but not the third
        // itself. Opening its page below does that, which leads to the events of the module and
        // the unit.
        CoreModelLocator.CoreModel.Swap(static model => model with
        {
            ContentVisits = Enumerable.Range(1, 6).Aggregate(
                model.ContentVisits.WithCollectionCompleted("module_1_1").WithCollectionCompleted("module_1_2"),
                static (visits, lesson) => visits.WithCollectionLessonCompleted("module_1_3", lesson)),
        });
        RouterSingleton.PushUrl("learn/module_1_3.json");
        Host.StepUntil(static () => CoreModelLocator.CoreModel.Value.ContentVisits
            .GetCollectionCompletionState("module_1_3") == CompletionState.Completed);
        Host.Step(60);
        // Task 0 of the practice session is the first one, hence tasks_completed=1 in the expected
        // events.
        Progression.Complete("practice/jam/?practice_session_task=0");
        Host.Step(60);
        // Has to follow the jam, whose 20 points belong to the category Skill that is claimed
        // here.
        ProgressionManager.Instance!.ClaimCategoryLevels(ProgressionCategory.Skill);
        Host.Step(60);
    }

    [Fact]
    public void ReportsAChangeOfTuning() => AssertReported(
        "settings/tuning/", ChooseTuning,
        "tuning_settings tuning_type=LowG former_tuning_type=Standard");

    private void ChooseTuning()
    {
        var page = Host.Stage.Scenes.Find<UkuleleSettingsViewContent>()!;
        page.SelectTuning(TuningType.LowG);
        Host.Step(20);
        // Choosing the same tuning again must not be reported, as a single event is expected for
        // both calls.
        page.SelectTuning(TuningType.LowG);
        Host.Step(20);
    }

    [Fact]
    public void ReportsARating() => AssertReported(
        "home/", Rate,
        "menu_rate_us_click",
        "rating_trigger trigger_source=menu",
        "feedback_rating_visit result=email trigger_source=menu stars=1");

    private void Rate()
    {
        MainMenu.Open();
        Host.Step(40);
        Host.Click("Rate Tirro");
        Host.Step(40);
        // Finds the first star, which gives stars=1 and leads to the result email.
        Host.Click(Host.Find("Stars").Find("star")!.Rect.WorldMiddle);
        Host.Step(20);
        Host.Click("Tell others");
        Host.Step(40);
    }

    private void SignUp()
    {
        ReplaceText("Email", Address);
        ReplaceText("Password", Password);
        Submit();
    }

    /// <summary>Presses Enter, and waits for the result.</summary>
    private void Submit()
    {
        // A step has to pass before Pending is read. It could still be false from before the key
        // was handled, and the wait would end at once.
        Host.PressKey(Key.Enter);
        Host.Step();
        Host.StepUntil(static () => !AuthenticationController.Instance.Value.Pending);
        Host.Step(40);
    }
}
