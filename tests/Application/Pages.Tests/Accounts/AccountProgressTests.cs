/*
 * Checks whose progress is loaded when the account under a learner changes: by logging in or out,
 * by a deletion, or by a session that the cloud no longer knows. Accounts made by SignUp have a
 * streak of 7 and a new guest has 0, so Streak tells the two apart. A second Cloud with the same
 * location and another folder plays the other device, and SqliteStore removes rows to play a
 * restored backup. A guest's account and profile arrive some time after the old ones are gone, so
 * tests wait for a user without an email or for ProfileLoaded before they read the progress.
 */
using Backend;
using Tirro.Accounts;
using Tirro.Model;
using Tirro.Shell;

namespace Pages.Tests;

/// <summary>Whose progress it is after logging in and out, and after an account was lost.</summary>
public sealed class AccountProgressTests : AccountPageTest
{
    /// <summary>
    /// Both cases hold back the progress after the password was accepted. One waits on the log-in
    /// page, and the other plays on with a streak of 0. Both have to end on the home page with 7.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void LoggingInWaitsForTheProgressUnlessTheLearnerSkipsIt(bool waits)
    {
        const string message = "Still getting your progress";
        SignUp();
        AuthenticationController.Instance.LogOut();
        Host.StepUntil(static () => RouterSingleton.CurrentUrl == "home/");
        // The guest has to be loaded completely. Otherwise the 7 expected at the end could still
        // be the one from before the log-out.
        Host.StepUntil(static () => Streak == 0 && CoreModelLocator.CoreModel.Value.ProfileLoaded);
        RouterSingleton.PushUrl("account/loginEmail");
        Click("Email");
        ReplaceText("Email", Address);
        ReplaceText("Password", Password);
        TaskCompletionSource answer = new();
        // Holds back the calls whose names begin with "read". The sign-in isn't one of them, so it
        // succeeds while the progress is missing.
        Cloud.Interceptor = call => call.StartsWith("read", StringComparison.Ordinal) ? answer.Task : null;
        Host.PressKey(Key.Enter);
        WaitForText(message);
        // The account has already changed here, but the page stays until the progress arrives or
        // the learner skips the wait.
        Assert.Equal((Address, "account/loginEmail"), (User.Email, RouterSingleton.CurrentUrl));
        if (!waits)
        {
            Click("Play on");
            Host.StepUntil(static () => RouterSingleton.CurrentUrl == "home/");
            Assert.Equal(0, Streak);
        }

        answer.SetResult();
        Host.StepUntil(static () => RouterSingleton.CurrentUrl == "home/" && Streak == 7);
        Host.StepUntil(() => !IsShown(message));
    }

    [Fact]
    public void AnAnonymousAccountFollowsADeletionOnceThereIsANetwork()
    {
        SignUp();
        var isGone = false;
        Cloud.Interceptor = call =>
        {
            // Once the deletion was requested, isGone stays true for the calls that follow. Token
            // requests before it go through, so the deletion itself can work, and those after it
            // fail, so no guest's account can be created.
            isGone |= call == "DeleteAsync";
            return isGone && call == "authentication_getToken"
                ? Task.FromException(new CloudException(CloudError.Network, "A network error has occurred.")) : null;
        };
        AuthenticationController.Instance.DeleteAccount();
        WaitForText("Your account is gone");
        Host.Step(600);
        // The learner isn't shown this error.
        Assert.DoesNotContain(Host.Stage.Scenes.FindAll<TextLabel>(), l => l.Text.StartsWith("Network error"));
        // The old account is gone although its successor can't be created yet, so there is no user
        // at all.
        Assert.Null(Cloud.Accounts.CurrentUser);
        Cloud.Interceptor = null;
        // No further action is needed. The attempts go on by themselves, and the next one
        // succeeds.
        Host.StepUntil(() => Cloud.Accounts.CurrentUser is { Email: null });
    }

    /// <summary>
    /// After a deletion, a guest's account is attempted again and again. A log-in that takes longer
    /// than the pause between two attempts must not be overtaken by one of them.
    /// </summary>
    [Fact]
    public void ASlowLoginIsNotReplacedByAnAnonymousAccount()
    {
        const string sister = "ida@example.org";
        SignUp();
        using Cloud other = new(new(Cloud.Options.Location, Path.Combine(Host.Folders.Data, "other")));
        // The sister's account is created on another device, so that it exists in the cloud
        // without having been used here.
        Wait(other.Accounts.CreateUserAsync(new(sister, Password)));
        TaskCompletionSource answer = new();
        Cloud.Interceptor = call => call switch
        {
            "authentication_getToken" =>
                Task.FromException(new CloudException(CloudError.Network, "A network error has occurred.")),
            "SignInAsync" => answer.Task,
            _ => null,
        };
        Wait(Cloud.Accounts.DeleteAsync());
        // Pending has to be false before the log-in starts. Only then does the value checked below
        // belong to that log-in.
        Host.StepUntil(() => Cloud.Accounts.CurrentUser is null && !AuthenticationController.Instance.Value.Pending);
        AuthenticationController.Instance.LogIn(sister, Password);
        // Longer than the interval between two attempts to sign in anonymously.
        Host.Step(600);
        Assert.True(AuthenticationController.Instance.Value.Pending);
        // The interceptor goes first, so an attempt to create a guest could succeed from here on.
        // That no AnonymousUid is set at the end shows that none did.
        Cloud.Interceptor = null;
        answer.SetResult();
        Host.StepUntil(() => Cloud.Accounts.CurrentUser is not null);
        Host.Step(600);
        Assert.Equal((sister, null), (User.Email, AuthenticationController.Instance.Value.AnonymousUid));
    }

    /// <summary>
    /// A single lesson, favourite or reminder is enough to bring up the question. Each case starts
    /// with a guest who has just one of them.
    /// </summary>
    [Theory]
    [InlineData("lesson")]
    [InlineData("favourite")]
    [InlineData("reminder")]
    public void LoggingInAsksBeforeLocalProgressIsLeftBehind(string progress)
    {
        // "lesson" has no case of its own and is handled by the last one, which adds one
        // progression event.
        Open("account/loginEmail", model => progress switch
        {
            "favourite" => model with
            {
                MySongs = model.MySongs with { Favourites = model.MySongs.Favourites.Assoc("a", default) },
            },
            "reminder" => model with { NotificationData = new() { ReminderDays = [false, true] } },
            _ => model with
            {
                ProgressionData = model.ProgressionData with
                {
                    ProgressionEvents = model.ProgressionData.ProgressionEvents.Assoc("1", new()),
                },
            },
        });
        var uid = User.Uid;
        ReplaceText("Email", Address);
        ReplaceText("Password", Password);
        Submit();
        WaitForText("Take this progress along?");
        Host.Step(40);
        Host.PressKey(Key.Escape);
        Host.Step(40);
        // Escape cancels the attempt: the guest is still the same and no phase of a log-in
        // remains. The form keeps its text, so the next Submit works without typing.
        Assert.Equal((uid, AuthenticationPhase.None), (User.Uid, AuthenticationController.Instance.Phase));
        Submit();
        Click("Log in without it");
        // Nobody has signed up with this address in this test. The message shows that, after the
        // answer, the log-in really went on to the cloud.
        WaitForText("No user found with this email.");
    }

    /// <summary>Somebody begins on a second computer, and only then logs in.</summary>
    [Theory]
    [InlineData("Log in and add it", true)]
    [InlineData("Log in without it", false)]
    public void LocalProgressCanBeAddedToTheAccount(string answer, bool isKept)
    {
        // The account is left with a streak of 7 and no events, so the one event counted at the
        // end can only come from the guest.
        SignUp();
        AuthenticationController.Instance.LogOut();
        Host.StepUntil(static () => Streak == 0 && CoreModelLocator.CoreModel.Value.ProfileLoaded);
        Progression.Progress(new() { id = "new", Timestamp = Host.Stage.Clock.UtcNow.UtcDateTime });
        RouterSingleton.PushUrl("account/loginEmail");
        Host.WaitFor("Email");
        Host.Step(30);
        ReplaceText("Email", Address);
        ReplaceText("Password", Password);
        Submit();
        Click(answer);
        // The streak is the account's in both cases. The answer decides about the event alone.
        Host.StepUntil(static () => Streak == 7 && CoreModelLocator.CoreModel.Value.ProfileLoaded);
        Assert.Equal(isKept ? 1 : 0, CoreModelLocator.CoreModel.Value.ProgressionData.ProgressionEvents.Count);
    }

    /// <summary>The cloud may have carried it out, and removed the guest's account.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AGuestKeepsTheirProgressIfALogInHasNoAnswer(bool isCarriedOut)
    {
        // The guest's one event has to survive a log-in whose outcome is unknown. Either the cloud
        // still has the guest's account, or the rows removed below are gone as if the log-in had
        // replaced it.
        Open("home/");
        var uid = User.Uid;
        Progression.Progress(new() { id = "hers", Timestamp = Host.Stage.Clock.UtcNow.UtcDateTime });
        // These steps give the event time to be stored before the connection fails.
        Host.Step(30);
        Cloud.Interceptor = call =>
        {
            if (call != "SignInAsync")
                return null;
            // The cloud goes offline together with the failed call, so the app can't find out at
            // once what became of the log-in.
            Cloud.SimulatesOffline = true;
            return Task.FromException(new CloudException(CloudError.Network, "A network error has occurred."));
        };
        Wait(AuthenticationController.Instance.LogInAsync(Address, Password, keepsProgress: true));
        if (isCarriedOut)
        {
            using SqliteStore file = new(Cloud.Options.Location);
            // Removes the accounts, their codes and the maps whose path contains the guest's uid.
            // Adding up the results turns the three statements into one expression for a single
            // Write.
            file.Write(() => file.Execute("DELETE FROM accounts") + file.Execute("DELETE FROM codes")
                + file.Execute("DELETE FROM maps WHERE path LIKE $1", $"%{uid}%"));
        }

        Cloud.SimulatesOffline = false;
        // The lost account has to be noticed first. Otherwise the next wait could end with the old
        // user, who is no longer in the cloud.
        if (isCarriedOut)
            Host.StepUntil(() => Cloud.Accounts.CurrentUser is null);
        Host.StepUntil(() => Cloud.Accounts.CurrentUser is not null && CoreModelLocator.CoreModel.Value.ProfileLoaded);
        // Single throws if there is no event or more than one, so the progress may be neither lost
        // nor added twice.
        Assert.Equal("hers", CoreModelLocator.CoreModel.Value.ProgressionData.ProgressionEvents.Values.Single().id);
        // The next guest doesn't get it.
        Wait(AuthenticationController.Instance.SignUpAsync(Address, Password));
        Wait(AuthenticationController.Instance.LogOutAsync());
        Host.StepUntil(() => User.Email is null && CoreModelLocator.CoreModel.Value.ProfileLoaded);
        // The event now belongs to the account that signed up. The guest who follows the log-out
        // starts without it.
        Assert.Empty(CoreModelLocator.CoreModel.Value.ProgressionData.ProgressionEvents);
    }

    /// <summary>
    /// The account is deleted through a second device while this one is on the details page or in a
    /// song. During a song, the message has to wait until the player is left.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TellsIfTheAccountWasDeletedOnAnotherDevice(bool isPlaying)
    {
        SignUp();
        if (isPlaying)
            RouterSingleton.PushUrl("karaoke/101/player/");
        Host.Step(60);
        using Cloud other = new(new(Cloud.Options.Location, Path.Combine(Host.Folders.Data, "other")));
        Wait(other.Accounts.SignInAsync(new(Address, Password)));
        Wait(other.Accounts.DeleteAsync());
        if (isPlaying)
        {
            Host.StepUntil(() => Cloud.Accounts.CurrentUser is { Email: null });
            Host.Step(60);
            // By now a guest has replaced the account, so the app knows about the loss but keeps
            // quiet about it.
            Assert.False(IsShown("You are logged out here"));
            RouterSingleton.PushUrl("home/");
        }

        WaitForText("You are logged out here");
        Host.StepUntil(() => Cloud.Accounts.CurrentUser is { Email: null });
        Host.StepUntil(static () => CoreModelLocator.CoreModel.Value.ProfileLoaded);
        Assert.Equal(0, Streak);
        // The next start tells it again, since nobody has answered.
        Host.Quit();
        // The host is shut down before the folder is read, so the value comes from what was stored
        // and not from the running app.
        Host.Stage.Dispose();
        Assert.True(LastAccount.Read(new(Host.Folders.Data)).IsSignedIn);
    }

    /// <summary>
    /// Accounts and codes are removed, but not the maps with the progress. The new guest gets the
    /// uid of the lost account and with it the streak of 7, which can then be signed up again.
    /// </summary>
    [Fact]
    public void AnAccountMissingInARestoredBackupCanSignUpAgain()
    {
        SignUp();
        var uid = User.Uid;
        Cloud.SimulatesOffline = true;
        // The rows are changed while the app is disconnected, so it finds the account missing when
        // it connects again.
        Host.StepUntil(() => !Cloud.IsConnected);
        using (SqliteStore file = new(Cloud.Options.Location))
            file.Write(() => file.Execute("DELETE FROM accounts") + file.Execute("DELETE FROM codes"));
        Cloud.SimulatesOffline = false;
        WaitForText("Sign up here once more");
        Host.StepUntil(() => Cloud.Accounts.CurrentUser is { Email: null });
        Assert.Equal(uid, User.Uid);
        Host.StepUntil(static () => Streak == 7);
    }

    [Fact]
    public void TellsIfTheServerOfTheAccountIsNotUsed()
    {
        // The preference has to be there before the page opens. It names a cloud other than the
        // one in use, and says that the learner was signed in there.
        new LastAccount(Cloud: "https://cloud.school.example", IsSignedIn: true).Save(Host.Stage.Preferences);
        Open("home/");
        WaitForText("You play without your server");
    }

    /// <summary>
    /// Offline, the log-out has to remove the account here without an answer from the cloud. There
    /// is no user until the network returns, when a new guest is created and the old account can be
    /// used again.
    /// </summary>
    [Fact]
    public void LoggingOutWithoutANetworkRemovesTheAccountFromTheDevice()
    {
        SignUp();
        var uid = User.Uid;
        Cloud.SimulatesOffline = true;
        Host.StepUntil(() => !Cloud.IsConnected);
        Click("Log out");
        WaitForText("Tirro can't reach its server. Until it does, nobody can log in here, not even you.");
        Host.PressKey(Key.Enter);
        WaitForText("You are logged out");
        Assert.Null(Cloud.Accounts.CurrentUser);
        Host.StepUntil(static () => Streak == 0);
        // A guest has tasks as well.
        Host.StepUntil(static () => CoreModelLocator.CoreModel.Value.DailyChallengeData.Objectives.Count == 3);
        // Stays offline for 2400 steps, long enough for failed attempts to create a guest. The
        // return of the network has to bring the next one.
        Host.Step(60 * 40);
        Cloud.SimulatesOffline = false;
        // The network ends the pause between two attempts.
        Host.WaitUntil(() => Cloud.Accounts.CurrentUser is { Email: null });
        // The guest gets a uid of their own, so what they do doesn't go to the account that was
        // logged out.
        Assert.NotEqual(uid, User.Uid);
        AuthenticationController.Instance.LogIn(Address, Password);
        Host.StepUntil(static () => Streak == 7);
    }

    /// <summary>The network is gone, but the connection doesn't show that yet.</summary>
    [Fact]
    public void LoggingOutDoesNotWaitForASilentConnection()
    {
        SignUp();
        // The cloud hasn't confirmed yet that the log-in is over.
        TirroLogic.Instance!.Sync.KeepProgress(true);
        TaskCompletionSource silence = new();
        // Holds back the first token request and removes itself in the same call, so later
        // requests get an answer. Without that, the guest awaited below could not be created
        // either.
        Cloud.Interceptor = call =>
        {
            if (call != "authentication_getToken")
                return null;
            Cloud.Interceptor = null;
            return silence.Task;
        };
        AuthenticationController.Instance.LogOut();
        WaitForText("You are logged out");
        // The guest arrives while the first request is still open, which shows that the log-out
        // doesn't depend on its answer.
        Host.StepUntil(() => Cloud.Accounts.CurrentUser is { Email: null });
        var uid = User.Uid;
        // A late answer changes nothing.
        silence.SetResult();
        Host.Step(60);
        // Waits for what is still under way in the cloud, so that a late change would be visible
        // in the comparison.
        Wait(Cloud.SettleAsync());
        Assert.Equal((uid, 0), (User.Uid, Streak));
    }

    /// <summary>
    /// A guest practises offline between the log-out and the next log-in. The account may keep what
    /// was done in it before, "hers", but must not receive the event "a guest's".
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ProgressOfAGuestIsNotAddedToTheNextAccount(bool hasPractised)
    {
        SignUp();
        if (hasPractised)
            Practise("hers");
        Cloud.SimulatesOffline = true;
        // The log-out has to happen offline, so that no account is created for the guest who
        // practises next.
        Host.StepUntil(() => !Cloud.IsConnected);
        AuthenticationController.Instance.LogOut();
        WaitForText("You are logged out");
        Practise("a guest's");
        // An account that is opened within its first second counts as new.
        Thread.Sleep(1000);
        // She logs in before the guest's account is created.
        Cloud.SimulatesOffline = false;
        AuthenticationController.Instance.LogIn(Address, Password);
        Host.StepUntil(static () => Streak == 7);
        // Expects one event if she practised before logging out, and none otherwise. The guest's
        // event would make it 2 or 1.
        Assert.Equal(hasPractised ? ["hers"] : [], Done());
        AuthenticationController.Instance.LogOut();
        Host.StepUntil(static () => Streak == 0 && CoreModelLocator.CoreModel.Value.ProfileLoaded);
        // The guest after the second log-out starts empty as well, so nothing was left on the
        // device for them.
        Assert.Empty(Done());

        // Records one activity at the present time of the stage, and steps so that it is taken up
        // before the test changes the network or the account.
        void Practise(string activity)
        {
            Progression.Progress(new() { id = activity, Timestamp = Host.Stage.Clock.UtcNow.UtcDateTime });
            Host.Step(30);
        }

        // The ids of the recorded activities, read from the current model when the result is
        // enumerated.
        static IEnumerable<string?> Done() =>
            CoreModelLocator.CoreModel.Value.ProgressionData.ProgressionEvents.Values.Select(static done => done.id);
    }

    /// <summary>The cloud was restored from a backup that knows the account, but not its latest session.</summary>
    [Fact]
    public void WhatALearnerDoesUntilTheirLostSessionIsRestoredComesToTheirAccount()
    {
        // Only the codes are removed here, unlike in the test of a missing account. The account
        // still exists, so its session can be restored without a new sign-up.
        SignUp();
        Cloud.SimulatesOffline = true;
        Host.StepUntil(() => !Cloud.IsConnected);
        using (SqliteStore file = new(Cloud.Options.Location))
            file.Write(() => file.Execute("DELETE FROM codes"));
        Cloud.SimulatesOffline = false;
        // The app has to notice the lost session first. The activity is recorded while the streak
        // is 0, that is, outside the account.
        Host.StepUntil(() => Cloud.Accounts.CurrentUser is null);
        Host.StepUntil(static () => Streak == 0);
        Progression.Progress(new() { id = "hers", Timestamp = Host.Stage.Clock.UtcNow.UtcDateTime });
        // The test doesn't log in: the app restores the session by itself and adds the activity to
        // the account's progress.
        Host.StepUntil(static () => Streak == 7 && CoreModelLocator.CoreModel.Value.ProfileLoaded);
        Assert.Equal(Address, User.Email);
        Assert.Equal("hers", CoreModelLocator.CoreModel.Value.ProgressionData.ProgressionEvents.Values.Single().id);
    }

    [Fact]
    public void LoggingOutIsSavedAtOnce()
    {
        SignUp();
        // The folder has to say "signed in" first, so that the false at the end is a change and
        // not a value that was never stored.
        Host.StepUntil(() => LastAccount.Read(new(Host.Folders.Data)).IsSignedIn);
        AuthenticationController.Instance.LogOut();
        Host.StepUntil(() => !LastAccount.Read(Host.Stage.Preferences).IsSignedIn);
        // Reads the folder anew, without a step since the running app's preference changed. A
        // value that is stored later would still be true here.
        Assert.False(LastAccount.Read(new(Host.Folders.Data)).IsSignedIn);
    }

    [Fact]
    public void AfterALogOutAnotherComputerStillAsksWhoseFolderItIs()
    {
        SignUp();
        AuthenticationController.Instance.LogOut();
        WaitForText("You are logged out");
        // The next learner hasn't answered the welcome yet.
        Host.Stage.Preferences.Set(OnboardingLauncher.PendingKey, 1);
        // Writes the preferences to the folder, where the registry looks, before the check below.
        Host.Stage.Preferences.Flush();
        File.WriteAllText(Path.Combine(Host.Folders.Data, "computers"), "another computer\n");
        // The list now names a different computer, so the folder isn't accepted without a
        // question, even though its last learner has logged out.
        Assert.False(new ComputerRegistry(Cloud.Options).PrepareFolder(static () => { }));
    }

    /// <summary>
    /// A new password set on another device ends the session here. The details page that SignUp
    /// left open then has no account to show, and gives way to the sign-up.
    /// </summary>
    [Fact]
    public void TheDetailsPageOfALostAccountLeadsToTheSignUp()
    {
        SignUp();
        using Cloud other = new(new(Cloud.Options.Location, Path.Combine(Host.Folders.Data, "other")));
        Wait(other.Accounts.SignInAsync(new(Address, Password)));
        Wait(other.Accounts.ChangePasswordAsync(new(Address, Password), "another one"));
        Click("Later");
        // The click answered the message, so the app no longer remembers a signed-in account that
        // it would have to tell about.
        Assert.False(LastAccount.Read(Host.Stage.Preferences).IsSignedIn);
        Host.StepUntil(static () => RouterSingleton.CurrentUrl == "account/signupEmail");
        // The form must not keep the password for the next person.
        Host.StepUntil(() => Host.Stage.Scenes.Find("Sign in") is { ActiveInTree: true });
        var passwordField = Host.Stage.Scenes.Find("Sign in")!.GetAllBelow<TextField>().Single(
            static field => field.Content == FieldContent.Password);
        Assert.Equal("", passwordField.Text);
        // An empty field isn't enough, as its undo history could still hold the password. Ctrl+Z
        // has to leave it empty.
        passwordField.Activate();
        Host.PressKey(Key.Z, KeyModifiers.Control);
        Assert.Equal("", passwordField.Text);
    }

    /// <summary>
    /// Three kinds of progress, an activity, a favourite chord and a chord history, are collected
    /// as a guest after the session was ended from elsewhere. All three have to be in the account
    /// after logging in with the new password.
    /// </summary>
    [Fact]
    public void WhatALearnerDoesAfterANewPasswordComesToTheirAccount()
    {
        const string newPassword = "another one";
        SignUp();
        AddFavourite("C");
        Host.Step(10);
        // "C" has to reach the cloud before the session ends. It is the part of the favourites
        // that belongs to the account already.
        Wait(Cloud.SettleAsync());
        using Cloud other = new(new(Cloud.Options.Location, Path.Combine(Host.Folders.Data, "other")));
        Wait(other.Accounts.SignInAsync(new(Address, Password)));
        Wait(other.Accounts.ChangePasswordAsync(new(Address, Password), newPassword));
        Click("Later");
        Host.StepUntil(() => Cloud.Accounts.CurrentUser is { Email: null });
        Host.StepUntil(static () => CoreModelLocator.CoreModel.Value.ProfileLoaded);
        Progression.Progress(new() { id = "hers", Timestamp = Host.Stage.Clock.UtcNow.UtcDateTime });
        AddFavourite("G7");
        CoreModelLocator.CoreModel.CursorChordHistory().Swap(static history => history.With(new()
        {
            songId = "101", timeStamp = new(2026, 12, 25), labels = ["C"], repetitions = [1], totalChords = [1],
            percentages = [1],
        }));
        Host.Step(60);
        // They come back the next day, when the history is read only if it is needed.
        var profile = Cloud.Database.Root.Child($"v1/users/{User.Uid}/apps/tirro");
        // Taking the profile away and setting the same one again makes the app load it anew, as on
        // a later start.
        Wait(TirroLogic.Instance!.Sync.SetProfileRtdbNodeAsync(null));
        Wait(TirroLogic.Instance.Sync.SetProfileRtdbNodeAsync(profile));
        RouterSingleton.PushUrl("account/loginEmail");
        Host.Step(60);
        ReplaceText("Email", Address);
        ReplaceText("Password", newPassword);
        Submit();
        Host.StepUntil(static () => Streak == 7 && CoreModelLocator.CoreModel.Value.ProfileLoaded);
        Assert.Equal("hers", CoreModelLocator.CoreModel.Value.ProgressionData.ProgressionEvents.Values.Single().id);
        Assert.Single(CoreModelLocator.CoreModel.Value.ChordHistory.HistoryDatapoints);
        // "C" comes from the account and "G7" from the time as a guest. The two lists are joined
        // in this order, and no chord appears twice.
        Assert.Equal(["C", "G7"], CoreModelLocator.CoreModel.Value.ChordLibraryData.FavouriteChords);

        // Appends a chord to the present favourites and replaces the list in the model.
        static void AddFavourite(string chord) => CoreModelLocator.CoreModel.CursorChordLibraryData().Swap(
            library => library with { FavouriteChords = [.. library.FavouriteChords, chord] });
    }

    /// <summary>
    /// A suspended song is stored under its URL. After the log-out, Resume has to find nothing
    /// under that key, so the next learner doesn't continue in the middle of someone else's song.
    /// </summary>
    [Fact]
    public void LoggingOutDiscardsTheSuspendedSong()
    {
        const string song = "karaoke/101/player/";
        SignUp();
        SuspendedActivity.Suspend(song, "in the middle");
        AuthenticationController.Instance.LogOut();
        WaitForText("You are logged out");
        Assert.Null(SuspendedActivity.Resume<string>(song));
    }
}
