/*
 * Drives the whole application as a learner would and compares the usage records it leaves behind
 * with what is expected. Activities pairs a name with a starting page, a method that acts on that
 * page and the expected records; the theory runs them one by one. A run goes through Begin, a
 * count of the records so far, the page, the action and then Records, so that just the new ones
 * are compared. The second test signs a learner up, puts personal words into searches, a link and
 * an error, and looks for traces of them in the records and for requests to other hosts.
 */
using Backend;
using Modules.Init;
using Orvo.Core;
using Orvo.UI;
using Support.Sounds;
using Tirro.Accounts;
using Tirro.Browser;
using Tirro.Learning;
using Tirro.Model;
using Tirro.PlayAlong;
using Tirro.Practice;
using Tirro.Shell;
using Tirro.Tune;
using Record = Backend.Record;
using Ukulele = Support.Sounds.Strum;

namespace Playing.Tests;

/// What is recorded of what learners do: each thing once, in its order, and never who they are.
public sealed class ReportTests : ApplicationTest
{
    /// <summary>
    /// Both halves of the address, the part before the @ and the domain, are searched for
    /// separately in the records, so a report that cut the address in two would still be caught.
    /// </summary>
    private const string Address = "quillon@example.org";
    /// <summary>
    /// Typed at sign-up and again to confirm the deletion of the account, so the two have to stay
    /// the same text. It is also one of the secrets looked for in the records.
    /// </summary>
    private const string Password = "four strings";

    /// Those that tell of pages, services and workflows have tests of their own. What the day's challenge asks for is
    /// left to chance.
    private static readonly string[] Others =
    [
        "workflow_progress", "service_", "performance", "app_", "view", "connectivity", "error", "unhandled_exception",
        "daily_challenge_",
    ];

    /// What is done, from which page on, and what is recorded of it: the event's name, and what it must say.
    private static readonly Dictionary<string, (string Page, Action<ReportTests> Does, string[] Reports)> Activities = new()
    {
        ["tunes"] = ("tune/", static test => test.Tune(),
        [
            "tuner action=tuner_mode_changed tuner_mode=automatic tuning_type=Standard",
            "tuner action=string_changed active_string=0",
            "tuner action=mic_enabled tuned_string_count=0",
            "tuner action=string_in_tune tuned_strings=0",
            "tuner action=string_changed active_string=1",
            "tuner action=string_in_tune tuned_strings=0,1",
            "tuner action=string_changed active_string=2",
            "tuner action=string_in_tune tuned_strings=0,1,2",
            "tuner action=string_changed active_string=3",
            "tuner action=string_in_tune tuned_strings=0,1,2,3",
            "tuner action=instrument_tuned tuned_string_count=4",
            "streak_user_progression subtype=FirstTuningOfDay",
            "progression_xp_gained category=Routine subtype=FirstTuningOfDay value=10",
            "daily_goals_progressed value=2 complete_count=1",
        ]),
        ["plays a song of the path"] = (
            "karaoke/101/player/?module_number=1&id=101&song=Lantern&artist=Tirro", static test => test.Play(),
        [
            "daily_content_song action=enter day=1 song_id=101 song_name=Lantern artist=Tirro",
            "daily_content action=enter day=1",
            "player action=audio_route_changed audio_routing=speaker",
            "player action=seek song_id=101 song_chords=C,G7 current_chord=",
            "player action=play mic_permission=granted chord_detection_enabled=False tuning_type=standard",
            "song_play song_id=101 favorite=0 event_category=activity",
            "player action=transport_started stream=unknown",
            "player action=seek current_chord=C",
            "player action=transport_stopped",
            "player action=pause",
            "player action=favourite favorite=1",
            "player action=transport_started",
            "player action=play",
            "song_play song_id=101 favorite=1",
            "player action=transport_stopped",
            "player action=seek",
            "player action=karaoke_end_screen",
            "song_self_assessment song_id=101 stars=3",
            "streak_user_progression subtype=SongPlay",
            "progression_xp_gained category=Songs subtype=SongPlay value=20",
            "streak_user_progression subtype=FirstSongOfDay",
            "progression_xp_gained category=Songs subtype=FirstSongOfDay value=10",
            "enter end_screen_panel_type=speakers_on",
            "daily_goals_progressed value=2 complete_count=1",
            "result_screen_chord song_id=101 chords=C,G7",
            "player action=player_exited favorite=1",
        ]),
        ["practises chords"] = (
            "practice/chord/1-5?chords=C,F&lesson_number=5&module_number=1&collection=module_1_1",
            static test => test.Practise(),
        [
            "daily_content_lesson action=enter day=1 lesson=5 collection=module_1_1",
            "chord_practice_event chord=C action=correct_chord",
            "chord_practice_event chord=F action=correct_chord",
            "chord_practice_event action=practice_done",
            "streak_user_progression subtype=Lesson",
            "progression_xp_gained category=Routine subtype=Lesson value=10",
            "streak_user_progression subtype=ChordPractice",
            "progression_xp_gained category=Chords subtype=ChordPractice value=20",
            "daily_content_lesson action=complete day=1 lesson=5 collection=module_1_1",
            "daily_goals_progressed value=2 complete_count=1",
        ]),
        ["watches a lesson"] = (
            "video/lesson/module_1_2.json?p=1&lesson_number=1&module_number=2&collection=module_1_2",
            static test => test.Watch(),
        [
            "daily_content_lesson action=enter day=2 lesson=1 collection=module_1_2",
            "begin video_id=video/vimeo/2-1.avi subtitle_enabled=True activity_type=video_play",
            "paused video_id=video/vimeo/2-1.avi",
            "streak_user_progression subtype=Lesson",
            "progression_xp_gained category=Routine subtype=Lesson value=10",
            "daily_content_lesson action=complete day=2 lesson=1 collection=module_1_2",
            "daily_goals_progressed value=2 complete_count=1",
            "daily_content_lesson action=enter day=2 lesson=2 collection=module_1_2",
        ]),
        ["looks a chord up and strums it"] = ("chordlibrary/", static test => test.LookUp(),
        [
            "chord_lib_song_select song_id=C",
            "chord_lib_song_select song_id=Am",
            "chord_lib_favorite_add song_id=Am",
            "chord_lib_favorite_remove song_id=Am",
            "strum action=tempo_change strum_id=strum-8-1 tempo=120.0",
            "strum action=started chord_sample_length_seconds=2",
            "strum action=paused",
        ]),
        ["makes plans"] = ("streak/reminders/", static test => test.Plan(),
        [
            "practice_reminders value=False,_True,_False,_True,_False,_False,_False time=20",
            "daily_goals_set value=3",
            "song_hidden action=Song_Hide song_id=102_:_Mira_Holt_-_Evening_Lamps",
        ]),
        ["finishes a module and practises"] = ("home/", static test => test.Finish(),
        [
            "daily_content_completed action=complete day=module_1_3",
            "streak_user_progression subtype=Jam",
            "progression_xp_gained category=Skill subtype=Jam value=20",
            "daily_goals_progressed value=2 complete_count=1",
            "practice_session_task_completed tasks_completed=1 learning_path_progress=3",
            "ukelevel_claimed subtype=Skill value=2",
        ]),
        ["signs up"] = ("account/signupEmail", static test => test.SignUp(),
        [
            "account_select type=email_signup provider=email_password phase=select",
            "account_credentials type=email_signup provider=email_password phase=credentials",
            "account_success type=email_signup provider=email_password phase=success",
        ]),
        ["fails to log in, signs up and has enough"] = ("account/loginEmail", static test => test.ComeAndGo(),
        [
            "account_select type=email_login",
            "account_credentials type=email_login",
            "account_error type=email_login phase=failure error_code=5 error_message=No_user_found_with_this_email.",
            "account_select type=email_signup",
            "account_credentials type=email_signup",
            "account_success type=email_signup",
            "account_select type=delete_account provider=none",
            "account_success type=delete_account provider=none",
        ]),
        ["changes the tuning"] = ("settings/tuning/", static test => test.ChooseTuning(),
        [
            "tuning_settings tuning_type=LowG",
        ]),
        ["gives one star"] = ("home/", static test => test.Rate(),
        [
            "menu_rate_us_click",
            "rating_trigger trigger_source=menu",
            "feedback_rating_visit result=email trigger_source=menu stars=1",
        ]),
    };

    /// <summary>
    /// Hands over the keys alone, so an activity shows up as a test case under its readable name,
    /// and a new entry in Activities becomes a case without further work.
    /// </summary>
    public static TheoryData<string> Names => new(Activities.Keys);

    /// <summary>
    /// Compares the number, the order and the named parameters of the records. A record that comes
    /// twice shifts those after it and fails the case, as a missing one does.
    /// </summary>
    [Theory]
    [MemberData(nameof(Names))]
    public void WhatALearnerDoesIsReportedOnce(string activity)
    {
        // The text is a key of Activities; one that isn't there throws before the application is
        // opened.
        var (page, does, reports) = Activities[activity];
        Begin();
        // Taken after Begin, so records of the start are left out, and before the page is pushed,
        // so those of entering it count. The "enter" record of a lesson, for example, comes from
        // the push and not from the action.
        var before = Records().Count;
        RouterSingleton.PushUrl(page);
        Host.Step(60);
        does(this);
        // Page views are told apart by their activity_type, the rest by the beginning of their
        // name: "service_" drops whatever starts with it. An expectation whose name starts with
        // one of Others could not be met.
        var told = Records().Skip(before).Where(static record => record.Parameters["activity_type"].AsText != "page"
            && !Array.Exists(Others, record.Name.StartsWith)).ToList();
        // Tell takes the parameter names from the expectation and the values from the record. For
        // "tuner action=string_changed active_string=0" it reads action and active_string and
        // ignores other parameters. Spaces in values become underscores, because expectations are
        // split at spaces. A record beyond the end of the list is paired with "" and told by its
        // bare name, which makes the sequences differ in length.
        Assert.Equal(reports, told.Select((record, i) => Tell(record, reports.ElementAtOrDefault(i) ?? "")));
    }

    /// <summary>
    /// Follows a learner through sign-up, naming, searching, a reset link and a logged error, then
    /// searches the text of the records as a whole.
    /// </summary>
    [Fact]
    public void NoReportTellsWhoTheLearnerIs()
    {
        List<string> strangers = [];
        // Attached before Begin, so that requests made while the application opens are seen too.
        // The handler gives null and so no response of its own; it just notes the address. A
        // request without an address counts as a stranger, since null is not true.
        Cloud.Web.Interference += request =>
        {
            if (request.RequestUri?.Host.EndsWith(CloudHosts.Domain, StringComparison.Ordinal) != true)
                strangers.Add($"{request.RequestUri}");
            return Task.FromResult<HttpResponseMessage?>(null);
        };
        Begin();
        RouterSingleton.PushUrl("account/signupEmail");
        Host.Step(60);
        SignUp();
        // Without a display name set on the account, the application would have no name to
        // recognise in the searches and the error below.
        Wait(ServiceManager.GetInstance<IAuthenticatedUser>()!.SetDisplayNameAsync("Zoë Quillon"));
        Host.Step(10);
        // The name in lower case, the whole address, an address broken off while typing, and both
        // names inside a sentence. They are escaped because a query can't carry the spaces and the
        // accented letter as they are.
        foreach (var words in new[] { "zoë", Address, "quillon@exa", "songs for Zoë and Quillon" })
        {
            RouterSingleton.PushUrl("play/?q=" + Uri.EscapeDataString(words));
            Host.Step(40);
        }

        // The code in the link stands for something that would let its bearer in, so it is looked
        // for below like the password.
        Host.OpenLink("tirro://account/resetPassword?code=4711abc");
        Host.Step(60);
        var home = Environment.GetFolderPath(Environment.SpecialFolder.UserProfile);
        // Mixes three things to hide in one message: the address, the home folder and the display
        // name. The dashes and the space put 91 characters in front of the address, and the end of
        // the message is still expected in the record.
        Log.Error($"{new string('-', 90)} {Address} can't write to {home}/Tirro, says Zoë Quillon.");
        Host.Step(10);
        // Fetched here to have the value to look for; the records are read after it.
        var token = Wait(Cloud.Accounts.GetTokenAsync());
        // Name, parameters and properties go into one text, so a secret is found wherever in a
        // record it sits.
        var told = string.Join('\n', Records().Select(static record =>
            $"{record.Name} {record.Parameters.ToJson()} {record.Properties.ToJson()}"));
        // Shows that the error did get recorded, with the folder as ~ and both names as stars.
        // Without this the searches below would also pass if nothing had been recorded.
        Assert.Contains("can't write to ~/Tirro, says *** ***.", told);
        // Case is ignored, so the lower-case name also finds the capitalised one. The second form
        // is the name as it looks when escaped in an address, as the searches above push it.
        foreach (var secret in new[] { "zo\u00eb", "zo%C3%AB", "quillon", "example.org", Password, "4711abc", token, home })
            Assert.DoesNotContain(secret, told, StringComparison.OrdinalIgnoreCase);
        Assert.Empty(strangers);
    }

    /// As much of it as is expected of it.
    private static string Tell(Record record, string expected) => string.Join(' ', expected.Split(' ').Skip(1)
        .Select(static part => part.Split('=')[0]).Select(name => $"{name}={record.Parameters[name].AsText.Replace(' ', '_')}")
        .Prepend(record.Name));

    private IReadOnlyList<Record> Records()
    {
        // Settling comes first, so that records still on their way are there to be read.
        Wait(Cloud.SettleAsync());
        // Reversed into the order in which things happened, which both Skip(before) and the
        // comparison by position rely on. At most 1000 records are asked for.
        return [.. Wait(Cloud.Records.ReadAsync(1000)).Reverse()];
    }

    /// <summary>
    /// Brings the application to the same state for both tests. It has to run before records are
    /// counted, since opening the application may leave some of its own.
    /// </summary>
    private void Begin()
    {
        // This and the consent are set before Open, so they hold from the first step on. The
        // consent is what the expected mic_permission=granted of the player rests on.
        global::Cairnel.SampleInput.AnalysesAtOnce = true;
        Host.Stage.MicrophoneConsent.IsGiven = true;
        Open();
        // With the tutorials marked as shown, they don't come between the test and the controls it
        // clicks. The nested "with" copies the model and leaves its other values as they were.
        CoreModelLocator.CoreModel.Swap(static model => model with
        {
            TirrookeData = model.TirrookeData with
            {
                TutorialShown = true, TuneTutorialShown = true, ChordPracticeTutorialShown = true,
            },
        });
        Host.Step(30);
    }

    private void Tune()
    {
        // One note for each string, in the order in which the reports count them from 0 to 3. The
        // 270 steps let a string be recognised before the next is plucked; plucked closer
        // together, string_in_tune and string_changed might not alternate as expected.
        foreach (var note in new[] { 67, 60, 64, 69 })
        {
            Host.Speak(PartialString.Play(new Pluck { Note = note, Seconds = 4.5 }).Struck(0.05));
            Host.Step(270);
        }

        RouterSingleton.PushUrl("home/");
        Host.Step(60);
    }

    /// <summary>
    /// Plays, skips, pauses, marks as favourite, plays on, jumps to the end, rates and leaves. The
    /// order matters: the favourite is marked between two starts, so the first song_play expects
    /// favorite=0 and the second favorite=1.
    /// </summary>
    private void Play()
    {
        // The pattern fails while the page or its TransportControl is still null, so the loop also
        // waits for them to appear. That is what the two "!" below rely on.
        Host.StepUntil(() => Host.Stage.Scenes.Find<TirrookeViewContent>() is { TransportControl.IsLoading: false });
        Host.Step(20);
        var transport = Host.Stage.Scenes.Find<TirrookeViewContent>()!.TransportControl!;
        Host.Click("Play");
        // The click alone doesn't mean that the sound runs. Skipping ahead before
        // transport_started would change the order of the records.
        Host.StepUntil(() => transport.Transporting);
        Host.Step(60);
        Host.Click("forward-10");
        Host.Step(20);
        // The same button now pauses, as the song is running; the third click on it below starts
        // the song again.
        Host.Click("Play");
        Host.Step(20);
        Host.Click("Favourite");
        Host.Step(20);
        Host.Click("Play");
        Host.Step(20);
        // Hits the slider just inside a corner, 2 to the left and 5 up from it, which sends the
        // song to its end. The reports expected of this click are the stop, the seek and the end
        // screen.
        Host.Click(Host.Find("Position").GetBelow<Slider>()!.Rect.WorldCorners()[3] + new Vector2(-2, 5));
        Host.Step(60);
        // This answer is the one reported as stars=3. The rewards for the song are expected after
        // it.
        Host.Click("Nailed it, start to finish");
        Host.Step(60);
        RouterSingleton.PushUrl("karaoke/101/results/");
        Host.Step(60);
    }

    private void Practise()
    {
        // Has to name the chords of the page's address, chords=C,F, in the same order, as one
        // correct_chord is expected for each. The notes come from the frets of the known chord on
        // the standard tuning.
        foreach (var chord in new[] { "C", "F" })
        {
            var frets = Ukulele.Chords.First(known => known.Name == chord).Frets;
            Host.Speak(Ukulele.Play(Ukulele.Notes(Ukulele.Standard, frets), PartialString.Play, 1, 1));
            Host.Step(160);
        }

        // The end comes some time after the last chord, so it is waited for; "Continue" can't be
        // clicked before it is there.
        Host.StepUntil(() => Host.Stage.Scenes.Find("End of activity") is not null);
        Host.Step(60);
        Host.Click("Continue");
        Host.Step(90);
    }

    private void Watch()
    {
        // Inactive objects are searched as well, as the controls may be hidden while the video
        // plays.
        var controls = Host.Stage.Scenes.Find<TirroVideoViewContent>()!.Object.GetBelow<VideoControls>(withInactive: true)!;
        Host.WaitUntil(() => controls.Player.CanPlay);
        Host.StepUntil(() => controls.Player.IsPlaying);
        Host.Step(30);
        // Clicked while the video is playing, the button pauses it, hence the expected "paused". A
        // click before IsPlaying would not give that.
        Host.Click(controls.PlayButton.Rect.WorldMiddle);
        Host.Step(30);
        // Goes to 0.95 of the length instead of watching it all. The seek has to be over before
        // the next lesson is asked for.
        controls.Rewind01(0.95f);
        Host.WaitUntil(() => !controls.Player.IsSeeking);
        Host.Step(3);
        // The record of entering lesson 2 is the last one expected, so the wait below looks for
        // that record itself. A fixed number of steps could return before it exists.
        Host.Click("Next lesson");
        // It is read aside.
        Host.StepUntil(() => Records().Any(static record =>
            record.Name == "daily_content_lesson" && record.Parameters["lesson"].AsText == "2"));
    }

    /// <summary>
    /// The first expected record, for C, comes from opening the page; the method itself chooses Am,
    /// adds it to the favourites and takes it out again.
    /// </summary>
    private void LookUp()
    {
        var chords = Host.Stage.Scenes.Find<ChordLibraryPageViewContent>()!;
        chords.ResetChordLibrarySelectionTo("Am");
        Host.Step(20);
        chords.AddFavouriteChord();
        Host.Step(20);
        chords.RemoveFavouriteChord();
        Host.Step(20);
        RouterSingleton.PushUrl("practice/strum/8-1");
        Host.Step(60);
        // Toggled once, so the expected "paused" comes from leaving the page for home and not from
        // a second toggle.
        Host.Stage.Scenes.Find<StrumPageViewContent>()!.ToggleStrumming();
        Host.Step(20);
        RouterSingleton.PushUrl("home/");
        Host.Step(60);
    }

    private void Plan()
    {
        // Monday and Wednesday are the second and fourth of the seven values reported, so the week
        // is counted from Sunday. Nothing is saved until the third click.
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
        // Not awaited, since the menu stays open until the clicks below; LogErrors takes care of a
        // failure.
        SongContextMenu.OpenContextMenu("102", null).LogErrors();
        // The same words are clicked twice, with 60 steps before each click for them to appear,
        // and a single song_hidden is expected of both.
        for (var i = 0; i < 2; i++)
        {
            Host.Step(60);
            Host.Click("Hide this song");
        }

        Host.Step(20);
    }

    private void Finish()
    {
        // The nodes of the learning path are loaded aside. The visits below are changed once they
        // are there.
        Host.StepUntil(static () => ActivityDataManager.Instance?.ActivityNodes is not null);
        // Two modules are set as completed outright, the third just by its lessons 1 to 6. Its own
        // completion is left for the application to find, and that is the one expected as
        // daily_content_completed.
        CoreModelLocator.CoreModel.Swap(static model => model with
        {
            ContentVisits = Enumerable.Range(1, 6).Aggregate(
                model.ContentVisits.WithCollectionCompleted("module_1_1").WithCollectionCompleted("module_1_2"),
                static (visits, lesson) => visits.WithCollectionLessonCompleted("module_1_3", lesson)),
        });
        RouterSingleton.PushUrl("learn/module_1_3.json");
        // Opening the module's page is what turns six finished lessons into a completed module,
        // and it doesn't happen at once. With it the learning_path_progress reported below is 3.
        Host.StepUntil(static () => CoreModelLocator.CoreModel.Value.ContentVisits
            .GetCollectionCompletionState("module_1_3") == CompletionState.Completed);
        Host.Step(60);
        Progression.Complete("practice/jam/?practice_session_task=0");
        Host.Step(60);
        // Comes after the jam, whose 20 points go to Skill: the claim reports level 2 of that
        // category.
        ProgressionManager.Instance!.ClaimCategoryLevels(ProgressionCategory.Skill);
        Host.Step(60);
    }

    /// <summary>
    /// Fills whichever form is open, as log-in and sign-up share these labels. The page has to be
    /// pushed and settled by the caller.
    /// </summary>
    private void SignUp()
    {
        Fill("E-mail", Address);
        Fill("Password", Password);
        Submit();
    }

    private void ComeAndGo()
    {
        // On the log-in page this tries to log in. No account has the address yet, so it fails
        // with the expected error, and the same words succeed on the sign-up page afterwards.
        SignUp();
        RouterSingleton.PushUrl("account/signupEmail");
        Host.Step(60);
        SignUp();
        RouterSingleton.PushUrl("account/deleteAccount");
        Host.Step(60);
        Fill("Your password", Password);
        Submit();
        Host.Click("Delete it for good");
        // After the deletion there is still a user, but one without an address; the pattern would
        // not accept null in its place. This fits the provider=none of the last records.
        Host.StepUntil(() => Cloud.Accounts.CurrentUser is { Email: null });
        Host.Step(60);
    }

    private void ChooseTuning()
    {
        var page = Host.Stage.Scenes.Find<UkuleleSettingsViewContent>()!;
        page.SelectTuning(Modules.Audio.Tuner.TuningType.LowG);
        Host.Step(20);
        // Choosing the tuning that is already set must not be reported: one record is expected of
        // both calls.
        page.SelectTuning(Modules.Audio.Tuner.TuningType.LowG);
        Host.Step(20);
    }

    private void Rate()
    {
        MainMenu.Open();
        Host.Step(40);
        Host.Click("Rate Tirro");
        Host.Step(40);
        // The star found first is the one reported as stars=1, and with so few the expected result
        // is "email".
        Host.Click(Host.Find("Stars").Find("star")!.Rect.WorldMiddle);
        Host.Step(20);
        Host.Click("Tell others");
        Host.Step(40);
    }

    /// Presses Enter, and waits for what comes of it.
    private void Submit()
    {
        Host.Key(Key.Enter);
        // Lets the key take effect before Pending is looked at. Otherwise it could still be false
        // from before, and the wait would end at once.
        Host.Step();
        Host.StepUntil(static () => !AuthenticationController.Instance.Value.Pending);
        Host.Step(40);
    }
}
