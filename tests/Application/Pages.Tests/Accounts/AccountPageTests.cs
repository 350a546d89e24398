/*
 * Drives the account pages as a learner would, by typing, clicking and opening links, and checks
 * the texts, URLs and account that result. Many tests begin with SignUp, which leaves an account
 * with Address, Password and a streak of 7, on the details page. Nothing moves on until the host
 * is stepped, so the tests press or click first and then step until a text, scene or URL appears.
 * Cloud.Interceptor receives the name of a call to the cloud. A task it returns delays or fails
 * that call, while null lets it through, so it has to be set before the press that causes the
 * call.
 */
using Backend;
using Ostra.Cloud.Firebase;
using Tirro.Accounts;
using Tirro.Model;
using Tirro.Shell;

namespace Pages.Tests;

/// <summary>The pages and the mails of an account.</summary>
public sealed class AccountPageTests : AccountPageTest
{
    /// <summary>
    /// SignUp opens the page as a guest with a streak of 7 and checks that the uid stays the same.
    /// The 7 found here therefore shows that the guest's progress came along.
    /// </summary>
    [Fact]
    public void SigningUpKeepsTheAccountAndItsProgress()
    {
        SignUp();
        Assert.Equal((Address, 7), (User.Email, Streak));
        Assert.Equal("account/details", RouterSingleton.CurrentUrl);
        // Contains finds the password anywhere in a line, so a logged request that merely includes
        // it fails the test, too.
        Assert.DoesNotContain(Host.Log, static line => line.Text.Contains(Password));
    }

    /// <summary>A part that appeared later would move the button that the learner is about to press.</summary>
    [Fact]
    public void AccountDetailsAreShownWithoutANetwork()
    {
        SignUp();
        RouterSingleton.PushUrl("home/");
        // The old details page has to be gone first. Otherwise the wait below could find its
        // button and pass without the page being opened offline.
        Host.StepUntil(() => Host.Stage.Scenes.Find("Change email") is null);
        Cloud.SimulatesOffline = true;
        RouterSingleton.PushUrl("account/details");
        Host.WaitFor("Change email");
        // There is no step between finding the first button and looking for this one. A button
        // that is added a moment later is still null here, and fails the test.
        Assert.NotNull(Host.Stage.Scenes.Find("Change password"));
    }

    /// <summary>
    /// GoBack comes as soon as the content of the page exists, while the page is still opening. The
    /// 60 steps after it give a late navigation time to show itself by changing the URL.
    /// </summary>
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

    /// <summary>
    /// After the reopening, only the password is typed, and no field is chosen for it. The test
    /// thus needs both the kept email and the focus on the empty password field: with the focus on
    /// the email, the password would end up there.
    /// </summary>
    [Fact]
    public void ATypedEmailIsKeptWhenThePageIsReopened()
    {
        Open("account/loginEmail");
        ReplaceText("Email", Address);
        RouterSingleton.GoBack();
        // Without this wait, the old form could still be there when the page is pushed again, and
        // the wait for the new one would find the old field.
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
        // The email is emptied before the switch, so that what is typed afterwards has to equal
        // Address exactly. A rest of the old address would spoil the comparison.
        ReplaceText("Email", "");
        Click("Sign up");
        // Labels that are inactive don't count, so the text may remain in a hidden part of the
        // scene.
        Assert.DoesNotContain(
            Host.Stage.Scenes.FindAll<TextLabel>(), static l => l.Object.ActiveInTree && l.Text == problem);
        Host.Type(Address);
        Assert.Equal(
            ("account/signupEmail", Address),
            (RouterSingleton.CurrentUrl, Host.Find("Email").GetBelow<TextField>()!.Text));
    }

    /// <summary>
    /// The log-in is held back by a task that the test completes itself, which makes the short time
    /// between the press and the answer long enough to look at.
    /// </summary>
    [Fact]
    public void TheButtonShowsTheProgressOfTheLogin()
    {
        TaskCompletionSource answer = new();
        Open("account/loginEmail");
        Cloud.Interceptor = call => call == "SignInAsync" ? answer.Task : null;
        ReplaceText("Email", Address);
        ReplaceText("Password", Password);
        // Submit can't be used here. It steps until Pending is false, which doesn't happen before
        // the answer is set below.
        Host.PressKey(Key.Enter);
        WaitForText("Checking your password");
        answer.SetResult();
        Host.StepUntil(() => !IsShown("Checking your password"));
        // This holds for a log-in that succeeds and for one that fails. What matters is that the
        // attempt ends with its progress text.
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

    /// <summary>
    /// Goes through the errors in the order in which the form reports them, and then through a
    /// change that works. The first attempt has two mistakes, a second address without its last
    /// letter and a wrong password, and the difference of the addresses is reported first.
    /// </summary>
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
        // The URL belongs to a password check that succeeded. As the last one failed, it ends on
        // the details page, and the change has to be started again with all three fields.
        Assert.Equal("account/details", RouterSingleton.CurrentUrl);

        Click("Change email");
        ReplaceText("New email", "new@example.org");
        ReplaceText("New email, once more", "new@example.org");
        ReplaceText("Your password", Password);
        Submit();
        WaitForText("Confirm your new address");
        // Asking for the mail doesn't change the account yet. The new address counts from the
        // moment the link is opened.
        Assert.Equal(Address, User.Email);
        Click("Open the link");
        Host.StepUntil(() => User is { Email: "new@example.org", IsEmailVerified: true });
        // The answer to the request for the mail may come late, and leads there, too.
        Host.StepUntil(static () => RouterSingleton.CurrentUrl.StartsWith("account/details", StringComparison.Ordinal));
        // No mail of this test contains this code. A code that the cloud doesn't know gets the
        // same message as one that was used.
        Host.OpenLink("tirro://account/confirm?code=used");
        WaitForText("That link was used before, or is too old");
    }

    /// <summary>
    /// The link is opened three times: twice without a step in between, which counts as one double
    /// click, and once more after the page has settled, which counts as a reuse.
    /// </summary>
    [Fact]
    public void AConfirmationLinkCanBeDoubleClickedButNotReused()
    {
        SignUp();
        var link = "";
        // The handler has to be added before the click that requests the mail, or link would stay
        // empty.
        Cloud.Accounts.MailArrived += mail => link = mail.Link;
        Click("Send me the link");
        Click("Later");
        Host.OpenLink(link);
        Host.OpenLink(link);
        WaitForText($"{Address} is confirmed");
        // The address is valid before the link is answered. Only a press after that sends another link.
        Host.StepUntil(IsOnDetailsPage);
        // The second opening gets 200 steps in which it could still lead to the page for an
        // expired link.
        Host.Step(200);
        Assert.DoesNotContain("expired", RouterSingleton.CurrentUrl);
        Host.OpenLink(link);
        WaitForText("That link was used before, or is too old");
    }

    /// <summary>
    /// Lets two kinds of mail fail, one after the other, and then loses the connection between the
    /// password check and the mail. Each call of Refuse replaces the previous interceptor, so one
    /// method at a time is refused.
    /// </summary>
    [Fact]
    public void AMailThatFailedToSendCanBeRetried()
    {
        SignUp();
        Refuse("SendVerificationAsync");
        Click("Send me the link");
        WaitForText("Network error. Please try again.");
        // Unlike IsShown, this search includes inactive labels. The popup must not even exist in
        // the scene after a failure.
        Assert.DoesNotContain(Host.Stage.Scenes.FindAll<TextLabel>(), static l => l.Text == "Is this your address?");
        // The next failure shows the same text. If the first message were still visible, the wait
        // for the second would end at once and prove nothing.
        Host.StepUntil(() => !IsShown("Network error. Please try again."));

        Refuse("SendChangeOfEmailAsync");
        Click("Change email");
        ReplaceText("New email", "new@example.org");
        ReplaceText("New email, once more", "new@example.org");
        ReplaceText("Your password", Password);
        Submit();
        WaitForText("Network error. Please try again.");
        Cloud.Interceptor = null;
        // The connection is lost after the password was checked, and is soon back.
        var losses = 1;
        // Runs after each successful password check. The network is cut and restored before the
        // mail is requested.
        AuthenticationController.Instance.OnReauthenticateSuccess.Add(_ =>
        {
            // With losses at 1, the first check compares 1 and cuts the connection. The second
            // compares 0 and returns, so that attempt reaches the mail.
            if (losses-- <= 0)
                return;
            Cloud.SimulatesOffline = true;
            Cloud.SimulatesOffline = false;
        });
        Submit();
        WaitForText("Please type your password again.");
        Submit();
        WaitForText("Confirm your new address");

        // Fails the named call with a network error until the interceptor is replaced or removed.
        // Other calls go through.
        void Refuse(string method) => Cloud.Interceptor = call => call == method
            ? Task.FromException(new CloudException(CloudError.Network, "A network error has occurred.")) : null;
    }

    /// <summary>
    /// Escape might be expected to undo what was typed in a field. Here the text has to survive it.
    /// </summary>
    [Fact]
    public void EscapeKeepsTheTypedEmail()
    {
        Open("account/loginEmail");
        Host.Type(Address);
        Host.PressKey(Key.Escape);
        Assert.Equal(Address, Host.Find("Email").GetBelow<TextField>()!.Text);
    }

    /// <summary>
    /// The mark beside the first field appears even for the learner's present address, and the one
    /// beside the second when both are equal. That the address is already theirs comes out after
    /// submitting, and then the mark goes away.
    /// </summary>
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

        // Looks for an image named "Right" anywhere below the field. Its existence counts, not
        // whether it is visible.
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
        // The first field is changed to match the second, without another submit. The error
        // depends on both fields, so correcting either has to remove it.
        ReplaceText("New email", Address);
        Assert.False(IsShown(error));
        Submit();
        WaitForText("This is your address already.");
        // Both fields get the same text, so the comparison passes and the address itself is what
        // gets refused.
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
        // The popup is deliberately left open, without a click on "Later", so that the link alone
        // has to close it.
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
        // Host.Click is used twice in a row because Click steps 40 times after its press, which
        // would make two separate clicks of them.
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
        // Holding this call back keeps the first request unfinished while Enter is pressed again.
        // Without the delay, the second press might come when the request is already over.
        Cloud.Interceptor = call => call == "ProvidersOfAsync" ? answer.Task : null;
        Host.PressKey(Key.Enter);
        Host.PressKey(Key.Enter);
        Host.Step(10);
        answer.SetResult();
        WaitForText("Confirm your new address");
        Click("Later");
        Host.StepUntil(static () => RouterSingleton.CurrentUrl == "account/details");
        Host.Step(60);
        // Each mail is a file in the outbox. One confirms the address and one the change of it,
        // which makes 2. A doubled request in either half would leave at least 3.
        Assert.Equal(2, Directory.GetFiles(Path.Combine(Host.Folders.Data, "outbox")).Length);
    }

    /// <summary>
    /// Logs out first, so that the streak of 7 at the end can't be left over from the sign-up: it
    /// drops to 0 for the guest and returns with the new password.
    /// </summary>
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
        // The account belongs to this device, so the mail arrives here, and the hint to look
        // elsewhere must not appear.
        Assert.False(IsShown("Look into your own Tirro"));
        Click("Open the link");
        WaitForText("Choose a new password");
        // The page for the new password has to stay open. The 300 steps give a late answer to the
        // first request time to lead away from it.
        Host.Step(300);
        ReplaceText("New password", "another one");
        Submit();
        Assert.Equal("account/loginEmail", RouterSingleton.CurrentUrl);
        Assert.DoesNotContain(Host.Log, static line => line.Text.Contains("another one"));
        // Signs in at the cloud directly, without the form, which proves that the cloud itself has
        // taken the new password.
        Wait(Cloud.Accounts.SignInAsync(new(Address, "another one")));
        Host.StepUntil(() => Streak == 7);
    }

    /// <summary>
    /// A second Cloud with the same location but a data folder of its own acts as another device.
    /// The account is created there, so its mail arrives there, and this device can only point to
    /// it.
    /// </summary>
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

    /// <summary>
    /// Goes through the deletion twice. The first time, a second Enter follows the password, and
    /// the account has to survive that. The second time, the button for the deletion is clicked.
    /// </summary>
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
        // A new guest follows the deleted account. Its profile has to be loaded before the streak
        // and the URL say anything about it.
        Host.StepUntil(static () => CoreModelLocator.CoreModel.Value.ProfileLoaded);
        Assert.Equal((0, "home/"), (Streak, RouterSingleton.CurrentUrl));

        // Starts from the URL that follows a successful check, although no password was given for
        // it. That has to lead to the form which asks for the password.
        void AskToDelete()
        {
            RouterSingleton.PushUrl("account/deleteReauthOK");
            Host.Step(40);
            Assert.Equal("account/deleteAccount", RouterSingleton.CurrentUrl);
            ReplaceText("Your password", Password);
            Submit();
        }
    }

    /// <summary>
    /// The password is typed on the first visit and the page is left. On the second visit, Escape
    /// must not restore that text in the field.
    /// </summary>
    [Fact]
    public void EscapeDoesNotBringBackAPasswordOfAnEarlierVisit()
    {
        SignUp();
        Click("Delete account");
        ReplaceText("Your password", Password);
        Click("Keep my account");
        Click("Delete account");
        // Here, Escape only leaves the field and the full screen.
        Host.IsFullScreen = true;
        Host.PressKey(Key.Escape);
        Assert.Equal("", Host.Find("Your password").GetBelow<TextField>()!.Text);
    }

    [Fact]
    public void TheDeletionPageLinksToTheExplanationOfTheData()
    {
        SignUp();
        Click("Delete account");
        WaitForText("Delete your account?");
        Click("What happens to my data?");
        // The comparison is with the whole list, so the click has to open this page once and
        // nothing else.
        Assert.Equal([Deployment.DeletionHelpPage], Host.OpenedUrls);
        Assert.Equal("account/deleteAccount", RouterSingleton.CurrentUrl);
    }

    /// <summary>
    /// The link is requested while logged in and opened after the log-out, first offline and then
    /// online. The failed attempt must not use it up, as the same link has to work afterwards.
    /// </summary>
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
    public void OffersTheAvailableProvidersAndReportsCancellation()
    {
        Open("account/nowhere");
        WaitForText("Make it yours");
        // The position of the email's placeholder on the first tab, to be compared with that on
        // the log-in tab.
        var email = Host.FindMiddle("name@example.com");
        RouterSingleton.PushUrl("account/loginEmail");
        Host.Step(60);
        // The form doesn't move from one tab to the other.
        Assert.Equal(email, Host.FindMiddle("name@example.com"));
        Assert.Null(Host.Stage.Scenes.Find("Continue with Google"));
        Stage.GetState<SignInWindows>().Google =
            static _ => throw new OperationCanceledException("You canceled the sign-in flow.");
        // The page is left and opened again, because the button for Google has to appear on a page
        // that opens after the provider was set.
        RouterSingleton.PushUrl("home/");
        Host.Step(60);
        RouterSingleton.PushUrl("account/loginEmail");
        Host.Step(60);
        Assert.Null(Host.Stage.Scenes.Find("Continue with Apple"));
        Click("Continue with Google");
        WaitForText("Sign-in canceled.");
        AuthenticationController.Instance.SignInWithApple();
        WaitForText("You can't sign in with Apple on this computer.");
        // Each pair is the text of an exception and what the learner reads. The first is
        // translated, the second is shown as it is, and an unknown text becomes the general
        // message. As the three messages differ, no round can pass with the message of the round
        // before.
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
