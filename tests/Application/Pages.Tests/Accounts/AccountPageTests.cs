using Backend;
using Ostra.Cloud.Firebase;
using Tirro.Accounts;
using Tirro.Model;
using Tirro.Shell;

namespace Pages.Tests;

/// <summary>Account pages, used by their visible texts and fields.</summary>
public sealed class AccountPageTests : ApplicationTest
{
    private const string Address = "noa@example.org";
    private const string Password = "four strings";

    private CloudUser User => Cloud.Accounts.CurrentUser!;

    private static int Streak => CoreModelLocator.CoreModel.Value.DailyChallengeData.StreakCount;

    private static TirroModel WithStreak(TirroModel model) =>
        model with { DailyChallengeData = model.DailyChallengeData with { StreakCount = 7 } };

    /// <summary>Presses Enter, and waits for the result.</summary>
    private void Submit()
    {
        Host.PressKey(Key.Enter);
        Host.Step();
        Host.StepUntil(static () => !AuthenticationController.Instance.Value.Pending);
        Host.Step(40);
    }

    private void Click(string name)
    {
        Host.StepUntil(() => Host.Stage.Scenes.Find(name) is { ActiveInTree: true });
        Host.Step(40);
        Host.Click(name);
        Host.Step(40);
    }

    private void WaitForText(string text) => Host.StepUntil(() => IsShown(text));

    /// <summary>Whether the page is open to which the link in a mail leads.</summary>
    private static bool IsOnDetailsPage() =>
        RouterSingleton.CurrentUrl.StartsWith("account/details?", StringComparison.Ordinal);

    private bool IsShown(string text) =>
        Host.Stage.Scenes.FindAll<TextLabel>().Any(label => label.Object.ActiveInTree && label.Text == text);

    private void SignUp()
    {
        Open("account/signupEmail", WithStreak);
        var uid = User.Uid;
        // The first field has the focus, and Enter moves to the next empty one.
        Host.Type(Address);
        Host.PressKey(Key.Enter);
        Host.Type(Password);
        Submit();
        Assert.Equal(uid, User.Uid);
    }

    [Fact]
    public void SigningUpKeepsTheAccountAndItsProgress()
    {
        SignUp();
        Assert.Equal((Address, 7), (User.Email, Streak));
        Assert.Equal("account/details", RouterSingleton.CurrentUrl);
        Assert.DoesNotContain(Host.Log, static line => line.Text.Contains(Password));
    }

    /// <summary>A part that appeared later would move the button that the learner is about to press.</summary>
    [Fact]
    public void AccountDetailsAreShownWithoutANetwork()
    {
        SignUp();
        RouterSingleton.PushUrl("home/");
        Host.StepUntil(() => Host.Stage.Scenes.Find("Change email") is null);
        Cloud.SimulatesOffline = true;
        RouterSingleton.PushUrl("account/details");
        Host.WaitFor("Change email");
        Assert.NotNull(Host.Stage.Scenes.Find("Change password"));
    }

    [Fact]
    public void LeavingThePageWhileItOpensIsKept()
    {
        Open("home/");
        RouterSingleton.PushUrl("account/signupEmail");
        Host.StepUntil(() => Host.Stage.Scenes.Find<AccountsPageViewContent>() is not null);
        RouterSingleton.GoBack();
        Host.Step(60);
        Assert.Equal("home/", RouterSingleton.CurrentUrl);
    }

    [Fact]
    public void ATypedEmailIsKeptWhenThePageIsReopened()
    {
        Open("account/loginEmail");
        ReplaceText("Email", Address);
        RouterSingleton.GoBack();
        Host.StepUntil(() => Host.Stage.Scenes.Find("Email") is null);
        RouterSingleton.PushUrl("account/loginEmail");
        Host.WaitFor("Email");
        Host.Step(30);
        Host.Type(Password);
        Assert.Equal(
            (Address, Password),
            (Host.Find("Email").GetBelow<TextField>()!.Text, Host.Find("Password").GetBelow<TextField>()!.Text));
    }

    [Fact]
    public void SwitchingToSignUpClearsTheErrorAndFocusesTheEmail()
    {
        const string problem = "No user found with this email.";
        Open("account/loginEmail");
        ReplaceText("Email", "nobody@example.org");
        ReplaceText("Password", Password);
        Submit();
        WaitForText(problem);
        ReplaceText("Email", "");
        Click("Sign up");
        Assert.DoesNotContain(
            Host.Stage.Scenes.FindAll<TextLabel>(), static l => l.Object.ActiveInTree && l.Text == problem);
        Host.Type(Address);
        Assert.Equal(
            ("account/signupEmail", Address),
            (RouterSingleton.CurrentUrl, Host.Find("Email").GetBelow<TextField>()!.Text));
    }

    [Fact]
    public void TheButtonShowsTheProgressOfTheLogin()
    {
        TaskCompletionSource answer = new();
        Open("account/loginEmail");
        Cloud.Interceptor = call => call == "SignInAsync" ? answer.Task : null;
        ReplaceText("Email", Address);
        ReplaceText("Password", Password);
        Host.PressKey(Key.Enter);
        WaitForText("Checking your password");
        answer.SetResult();
        Host.StepUntil(() => !IsShown("Checking your password"));
        Assert.False(AuthenticationController.Instance.Value.Pending);
    }

    [Fact]
    public void TabMovesFromTheEmailToThePassword()
    {
        Open("account/loginEmail");
        ReplaceText("Email", Address);
        Host.PressKey(Key.Tab);
        Host.Type(Password);
        Assert.Equal(Password, Host.Find("Password").GetBelow<TextField>()!.Text);
    }

    [Fact]
    public void ChangingTheEmailNeedsThePasswordAndAConfirmation()
    {
        SignUp();
        Click("Change email");
        ReplaceText("New email", "new@example.org");
        ReplaceText("New email, once more", "new@example.or");
        ReplaceText("Your password", "a guess");
        Submit();
        WaitForText("The two addresses differ. Which one is right?");
        ReplaceText("New email, once more", "new@example.org");
        Submit();
        WaitForText("Oops, your email or password was incorrect.");
        // The result of that attempt is ignored.
        RouterSingleton.PushUrl("account/changeEmailReauthOK");
        Host.Step(40);
        Assert.Equal("account/details", RouterSingleton.CurrentUrl);

        Click("Change email");
        ReplaceText("New email", "new@example.org");
        ReplaceText("New email, once more", "new@example.org");
        ReplaceText("Your password", Password);
        Submit();
        WaitForText("Confirm your new address");
        Assert.Equal(Address, User.Email);
        Click("Open the link");
        Host.StepUntil(() => User is { Email: "new@example.org", IsEmailVerified: true });
        Host.StepUntil(IsOnDetailsPage);
        Host.OpenLink("tirro://account/confirm?code=used");
        WaitForText("That link was used before, or is too old");
    }

    [Fact]
    public void AConfirmationLinkCanBeDoubleClickedButNotReused()
    {
        SignUp();
        var link = "";
        Cloud.Accounts.MailArrived += mail => link = mail.Link;
        Click("Send me the link");
        Click("Later");
        Host.OpenLink(link);
        Host.OpenLink(link);
        WaitForText($"{Address} is confirmed");
        // The address is valid before the link is answered. Only a press after that sends another link.
        Host.StepUntil(IsOnDetailsPage);
        Host.Step(200);
        Assert.DoesNotContain("expired", RouterSingleton.CurrentUrl);
        Host.OpenLink(link);
        WaitForText("That link was used before, or is too old");
    }

    [Fact]
    public void AMailThatFailedToSendCanBeRetried()
    {
        SignUp();
        Refuse("SendVerificationAsync");
        Click("Send me the link");
        WaitForText("Network error. Please try again.");
        Assert.DoesNotContain(Host.Stage.Scenes.FindAll<TextLabel>(), static l => l.Text == "Is this your address?");
        Host.StepUntil(() => !IsShown("Network error. Please try again."));

        Refuse("SendChangeOfEmailAsync");
        Click("Change email");
        ReplaceText("New email", "new@example.org");
        ReplaceText("New email, once more", "new@example.org");
        ReplaceText("Your password", Password);
        Submit();
        WaitForText("Network error. Please try again.");
        Cloud.Interceptor = null;
        Submit();
        WaitForText("Confirm your new address");

        void Refuse(string method) => Cloud.Interceptor = call => call == method
            ? Task.FromException(new CloudException(CloudError.Network, "A network error has occurred.")) : null;
    }

    [Fact]
    public void EscapeKeepsTheTypedEmail()
    {
        Open("account/loginEmail");
        Host.Type(Address);
        Host.PressKey(Key.Escape);
        Assert.Equal(Address, Host.Find("Email").GetBelow<TextField>()!.Text);
    }

    [Fact]
    public void ACheckMarkShowsWhetherANewAddressCanBeUsed()
    {
        SignUp();
        Click("Change email");
        ReplaceText("New email", Address);
        ReplaceText("New email, once more", "noa@example.or");
        Assert.Equal((true, false), (IsChecked("New email"), IsChecked("New email, once more")));
        ReplaceText("New email, once more", Address);
        Assert.Equal((true, true), (IsChecked("New email"), IsChecked("New email, once more")));
        ReplaceText("Your password", Password);
        Submit();
        WaitForText("This is your address already.");
        Assert.False(IsChecked("New email"));

        bool IsChecked(string field) =>
            Host.Find(field).GetAllBelow<RoundedImage>().Any(static image => image.Object.Name == "Right");
    }

    [Fact]
    public void AnErrorDisappearsOnceTheEmailIsCorrected()
    {
        const string error = "The two addresses differ. Which one is right?";
        SignUp();
        Click("Change email");
        ReplaceText("New email", "new@example.org");
        ReplaceText("New email, once more", Address);
        ReplaceText("Your password", Password);
        Submit();
        Assert.True(IsShown(error));
        ReplaceText("New email", Address);
        Assert.False(IsShown(error));
        Submit();
        WaitForText("This is your address already.");
        ReplaceText("New email", "new@example");
        ReplaceText("New email, once more", "new@example");
        Submit();
        WaitForText("Please check the email address and try again.");
        Host.PressKey(Key.Escape);
        Host.Step(40);
        Assert.Equal("account/details", RouterSingleton.CurrentUrl);
    }

    [Fact]
    public void OpeningTheLinkOfAMailClosesItsPopup()
    {
        var link = "";
        SignUp();
        Cloud.Accounts.MailArrived += mail => link = mail.Link;
        Click("Send me the link");
        WaitForText("Is this your address?");
        Host.OpenLink(link);
        Host.StepUntil(() => User.IsEmailVerified);
        Host.Step(60);
        Assert.False(IsShown("Is this your address?"));
    }

    [Fact]
    public void ADoubleClickSendsOneMail()
    {
        SignUp();
        Host.StepUntil(() => Host.Stage.Scenes.Find("Send me the link") is { ActiveInTree: true });
        Host.Click("Send me the link");
        Host.Click("Send me the link");
        WaitForText("Is this your address?");
        Click("Later");
        Click("Change email");
        ReplaceText("New email", "new@example.org");
        ReplaceText("New email, once more", "new@example.org");
        ReplaceText("Your password", Password);
        // The server answers late.
        TaskCompletionSource answer = new();
        Cloud.Interceptor = call => call == "ProvidersOfAsync" ? answer.Task : null;
        Host.PressKey(Key.Enter);
        Host.PressKey(Key.Enter);
        Host.Step(10);
        answer.SetResult();
        WaitForText("Confirm your new address");
        Click("Later");
        Host.StepUntil(static () => RouterSingleton.CurrentUrl == "account/details");
        Host.Step(60);
        Assert.Equal(2, Directory.GetFiles(Path.Combine(Host.Folders.Data, "outbox")).Length);
    }

    [Fact]
    public void AForgottenPasswordCanBeResetByMail()
    {
        SignUp();
        Click("Log out");
        WaitForText("Log out?");
        Host.PressKey(Key.Enter);
        Host.StepUntil(() => User.Email is null);
        Host.StepUntil(static () => Streak == 0 && RouterSingleton.CurrentUrl == "home/");
        RouterSingleton.PushUrl("account/loginEmail");
        Host.Step(40);
        ReplaceText("Email", Address);
        Click("Forgot password?");
        Submit();
        Assert.False(IsShown("Look into your own Tirro"));
        Click("Open the link");
        WaitForText("Choose a new password");
        Host.Step(300);
        ReplaceText("New password", "another one");
        Submit();
        Assert.Equal("account/loginEmail", RouterSingleton.CurrentUrl);
        Assert.DoesNotContain(Host.Log, static line => line.Text.Contains("another one"));
        Wait(Cloud.Accounts.SignInAsync(new(Address, "another one")));
        Host.StepUntil(() => Streak == 7);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void LoggingInWaitsForTheProgressUnlessTheLearnerSkipsIt(bool waits)
    {
        const string message = "Still getting your progress";
        SignUp();
        AuthenticationController.Instance.LogOut();
        Host.StepUntil(static () => RouterSingleton.CurrentUrl == "home/");
        Host.StepUntil(static () => Streak == 0 && CoreModelLocator.CoreModel.Value.ProfileLoaded);
        RouterSingleton.PushUrl("account/loginEmail");
        Click("Email");
        ReplaceText("Email", Address);
        ReplaceText("Password", Password);
        TaskCompletionSource answer = new();
        Cloud.Interceptor = call => call.StartsWith("read", StringComparison.Ordinal) ? answer.Task : null;
        Host.PressKey(Key.Enter);
        WaitForText(message);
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
    public void TellsOnWhichDeviceTheResetLinkArrives()
    {
        Open("account/loginEmail");
        using Cloud own = new(new(Cloud.Options.Location, Path.Combine(Host.Folders.Data, "own")));
        Wait(own.Accounts.CreateUserAsync(new(Address, Password)));
        ReplaceText("Email", Address);
        Click("Forgot password?");
        Submit();
        WaitForText("Look into your own Tirro");
        // Nobody can read it in two seconds.
        Host.Step(60 * 5);
        Assert.True(IsShown("Look into your own Tirro"));
        Host.Click("Result");
        Host.StepUntil(static () => RouterSingleton.CurrentUrl == "account/loginEmail");
        Host.StepUntil(() => !IsShown("Look into your own Tirro"));
    }

    [Fact]
    public void DeletingAnAccountNeedsThePasswordAndAConfirmation()
    {
        SignUp();
        var uid = User.Uid;
        AskToDelete();
        // A second press must not delete the account.
        Submit();
        Assert.Equal((uid, "account/details"), (User.Uid, RouterSingleton.CurrentUrl));
        AskToDelete();
        Click("Delete it for good");
        Host.StepUntil(() => Cloud.Accounts.CurrentUser is { Email: null });
        Assert.NotEqual(uid, User.Uid);
        Host.StepUntil(static () => CoreModelLocator.CoreModel.Value.ProfileLoaded);
        Assert.Equal((0, "home/"), (Streak, RouterSingleton.CurrentUrl));

        void AskToDelete()
        {
            RouterSingleton.PushUrl("account/deleteReauthOK");
            Host.Step(40);
            Assert.Equal("account/deleteAccount", RouterSingleton.CurrentUrl);
            ReplaceText("Your password", Password);
            Submit();
        }
    }

    [Fact]
    public void TheDeletionPageLinksToTheExplanationOfTheData()
    {
        SignUp();
        Click("Delete account");
        WaitForText("Delete your account?");
        Click("What happens to my data?");
        Assert.Equal([Deployment.DeletionHelpPage], Host.OpenedUrls);
        Assert.Equal("account/deleteAccount", RouterSingleton.CurrentUrl);
    }

    [Fact]
    public void AnAnonymousAccountFollowsADeletionOnceThereIsANetwork()
    {
        SignUp();
        var isGone = false;
        Cloud.Interceptor = call =>
        {
            isGone |= call == "DeleteAsync";
            return isGone && call == "authentication_getToken"
                ? Task.FromException(new CloudException(CloudError.Network, "A network error has occurred.")) : null;
        };
        AuthenticationController.Instance.DeleteAccount();
        WaitForText("Your account is gone");
        Host.Step(600);
        // The learner isn't shown this error.
        Assert.DoesNotContain(Host.Stage.Scenes.FindAll<TextLabel>(), l => l.Text.StartsWith("Network error"));
        Assert.Null(Cloud.Accounts.CurrentUser);
        Cloud.Interceptor = null;
        Host.StepUntil(() => Cloud.Accounts.CurrentUser is { Email: null });
    }

    [Fact]
    public void ASlowLoginIsNotReplacedByAnAnonymousAccount()
    {
        const string sister = "ida@example.org";
        SignUp();
        using Cloud other = new(new(Cloud.Options.Location, Path.Combine(Host.Folders.Data, "other")));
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
        Host.StepUntil(() => Cloud.Accounts.CurrentUser is null && !AuthenticationController.Instance.Value.Pending);
        AuthenticationController.Instance.LogIn(sister, Password);
        // Longer than the interval between two attempts to sign in anonymously.
        Host.Step(600);
        Assert.True(AuthenticationController.Instance.Value.Pending);
        Cloud.Interceptor = null;
        answer.SetResult();
        Host.StepUntil(() => Cloud.Accounts.CurrentUser is not null);
        Host.Step(600);
        Assert.Equal((sister, null), (User.Email, AuthenticationController.Instance.Value.AnonymousUid));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void LoggingInAsksBeforeLocalProgressIsLeftBehind(bool hasOnlyAFavourite)
    {
        Open("account/loginEmail", model => hasOnlyAFavourite
            ? model with { MySongs = model.MySongs with { Favourites = model.MySongs.Favourites.Assoc("a", default) } }
            : model with
            {
                ProgressionData = model.ProgressionData with
                {
                    ProgressionEvents = model.ProgressionData.ProgressionEvents.Assoc("1", new()),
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
        Assert.Equal((uid, AuthenticationPhase.None), (User.Uid, AuthenticationController.Instance.Phase));
        Submit();
        Click("Log in without it");
        WaitForText("No user found with this email.");
    }

    /// <summary>Somebody begins on a second computer, and only then logs in.</summary>
    [Theory]
    [InlineData("Log in and add it", true)]
    [InlineData("Log in without it", false)]
    public void LocalProgressCanBeAddedToTheAccount(string answer, bool isKept)
    {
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
        Host.StepUntil(static () => Streak == 7 && CoreModelLocator.CoreModel.Value.ProfileLoaded);
        Assert.Equal(isKept ? 1 : 0, CoreModelLocator.CoreModel.Value.ProgressionData.ProgressionEvents.Count);
    }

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
            Assert.False(IsShown("You are logged out here"));
            RouterSingleton.PushUrl("home/");
        }

        WaitForText("You are logged out here");
        Host.StepUntil(() => Cloud.Accounts.CurrentUser is { Email: null });
        Host.StepUntil(static () => CoreModelLocator.CoreModel.Value.ProfileLoaded);
        Assert.Equal(0, Streak);
    }

    [Fact]
    public void AnAccountMissingInARestoredBackupCanSignUpAgain()
    {
        SignUp();
        var uid = User.Uid;
        Cloud.SimulatesOffline = true;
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
        const string keyPrefix = "Tirro.Accounts.LostSession#";
        Host.Stage.Preferences.Set(keyPrefix + "HasAccount", 1);
        Host.Stage.Preferences.Set(keyPrefix + "Place", "https://cloud.school.example");
        Open("home/");
        WaitForText("You play without your server");
    }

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
        Host.Step(60 * 40);
        Cloud.SimulatesOffline = false;
        // The network ends the pause between two attempts.
        Host.WaitUntil(() => Cloud.Accounts.CurrentUser is { Email: null });
        Assert.NotEqual(uid, User.Uid);
        AuthenticationController.Instance.LogIn(Address, Password);
        Host.StepUntil(static () => Streak == 7);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ProgressOfAGuestIsNotAddedToTheNextAccount(bool hasPractised)
    {
        SignUp();
        if (hasPractised)
            Practise("hers");
        Cloud.SimulatesOffline = true;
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
        Assert.Equal(hasPractised ? ["hers"] : [], Done());
        AuthenticationController.Instance.LogOut();
        Host.StepUntil(static () => Streak == 0 && CoreModelLocator.CoreModel.Value.ProfileLoaded);
        Assert.Empty(Done());

        void Practise(string activity)
        {
            Progression.Progress(new() { id = activity, Timestamp = Host.Stage.Clock.UtcNow.UtcDateTime });
            Host.Step(30);
        }

        static IEnumerable<string?> Done() =>
            CoreModelLocator.CoreModel.Value.ProgressionData.ProgressionEvents.Values.Select(static done => done.id);
    }

    /// <summary>The cloud was restored from a backup that knows the account, but not its latest session.</summary>
    [Fact]
    public void WhatALearnerDoesUntilTheirLostSessionIsRestoredComesToTheirAccount()
    {
        SignUp();
        Cloud.SimulatesOffline = true;
        Host.StepUntil(() => !Cloud.IsConnected);
        using (SqliteStore file = new(Cloud.Options.Location))
            file.Write(() => file.Execute("DELETE FROM codes"));
        Cloud.SimulatesOffline = false;
        Host.StepUntil(() => Cloud.Accounts.CurrentUser is null);
        Host.StepUntil(static () => Streak == 0);
        Progression.Progress(new() { id = "hers", Timestamp = Host.Stage.Clock.UtcNow.UtcDateTime });
        Host.StepUntil(static () => Streak == 7 && CoreModelLocator.CoreModel.Value.ProfileLoaded);
        Assert.Equal(Address, User.Email);
        Assert.Equal("hers", CoreModelLocator.CoreModel.Value.ProgressionData.ProgressionEvents.Values.Single().id);
    }

    [Fact]
    public void LoggingOutIsSavedAtOnce()
    {
        const string hasAccount = "Tirro.Accounts.LostSession#HasAccount";
        SignUp();
        Host.StepUntil(() => Stored() == 1);
        AuthenticationController.Instance.LogOut();
        Host.StepUntil(() => Host.Stage.Preferences.GetInt(hasAccount) == 0);
        Assert.Equal(0, Stored());

        int Stored() => new Preferences(Host.Folders.Data).GetInt(hasAccount);
    }

    [Fact]
    public void TheDetailsPageOfALostAccountLeadsToTheSignUp()
    {
        SignUp();
        using Cloud other = new(new(Cloud.Options.Location, Path.Combine(Host.Folders.Data, "other")));
        Wait(other.Accounts.SignInAsync(new(Address, Password)));
        Wait(other.Accounts.ChangePasswordAsync(new(Address, Password), "another one"));
        Click("Later");
        Host.StepUntil(static () => RouterSingleton.CurrentUrl == "account/signupEmail");
        // The form must not keep the password for the next person.
        Host.StepUntil(() => Host.Stage.Scenes.Find("Sign in") is { ActiveInTree: true });
        var passwordField = Host.Stage.Scenes.Find("Sign in")!.GetAllBelow<TextField>().Single(
            static field => field.Content == FieldContent.Password);
        Assert.Equal("", passwordField.Text);
        passwordField.Activate();
        Host.PressKey(Key.Z, KeyModifiers.Control);
        Assert.Equal("", passwordField.Text);
    }

    [Fact]
    public void WhatALearnerDoesAfterANewPasswordComesToTheirAccount()
    {
        const string newPassword = "another one";
        SignUp();
        AddFavourite("C");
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
        Assert.Equal(["C", "G7"], CoreModelLocator.CoreModel.Value.ChordLibraryData.FavouriteChords);

        static void AddFavourite(string chord) => CoreModelLocator.CoreModel.CursorChordLibraryData().Swap(
            library => library with { FavouriteChords = [.. library.FavouriteChords, chord] });
    }

    [Fact]
    public void AConfirmationLinkWorksWhileLoggedOut()
    {
        SignUp();
        var link = "";
        Cloud.Accounts.MailArrived += mail => link = mail.Link;
        Click("Send me the link");
        Click("Later");
        AuthenticationController.Instance.LogOut();
        WaitForText("You are logged out");
        Cloud.SimulatesOffline = true;
        Host.OpenLink(link);
        WaitForText("No network. Open the link again when it's back.");
        Cloud.SimulatesOffline = false;
        Host.OpenLink(link);
        WaitForText("Your email is confirmed");
        WaitForText("Welcome back");
    }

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

    [Fact]
    public void OffersTheAvailableProvidersAndReportsCancellation()
    {
        Open("account/nowhere");
        WaitForText("Make it yours");
        RouterSingleton.PushUrl("account/loginEmail");
        Host.Step(60);
        Assert.Null(Host.Stage.Scenes.Find("Continue with Google"));
        Stage.GetState<SignInWindows>().Google =
            static _ => throw new OperationCanceledException("You canceled the sign-in flow.");
        RouterSingleton.PushUrl("home/");
        Host.Step(60);
        RouterSingleton.PushUrl("account/loginEmail");
        Host.Step(60);
        Assert.Null(Host.Stage.Scenes.Find("Continue with Apple"));
        Click("Continue with Google");
        WaitForText("Sign-in canceled.");
        AuthenticationController.Instance.SignInWithApple();
        WaitForText("You can't sign in with Apple on this computer.");
        foreach (var (error, message) in new[]
        {
            ("Google OneTap Login: 16", "Login canceled."), ("Canceled.", "Canceled."),
            ("There was no answer from this server.", "There was a hiccup in the server. Please try again."),
        })
        {
            Stage.GetState<SignInWindows>().Apple = () => throw new OperationCanceledException(error);
            AuthenticationController.Instance.SignInWithApple();
            WaitForText(message);
        }

        Assert.False(AuthenticationController.Instance.Value.Pending);
    }
}
