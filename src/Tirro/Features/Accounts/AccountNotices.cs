using Backend;
using Modules.Init;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Accounts;

/// Tells wherever the learner is what has become of their account, and sees to it that somebody is always signed in:
/// nobody's progress is saved.
public sealed class AccountNotices : LifecycleBehaviour
{
    private const int LongestPause = 60;

    private bool _isFinding;

    public required AuthenticationController Controller { get; init; }

    protected override void StartStep()
    {
        SubscribeUntilDestroy(Controller.OnSignupSuccess, email =>
        {
            if (string.IsNullOrEmpty(email))
                return;
            Tell("Your progress is safe now");
            if (IsOnPage)
                AccountSteps.Leave(AccountSteps.Details);
        });
        SubscribeUntilDestroy(Controller.OnLoginSuccess, _ => BeginAnew("Good to see you"));
        SubscribeUntilDestroy(Controller.OnLogoutSuccess, _ => BeginAnew("You are logged out"));
        SubscribeUntilDestroy(Controller.OnAccountDeleted, () =>
        {
            BeginAnew("Your account is gone");
            Controller.SignUpAnonymous();
        });
        SubscribeUntilDestroy(Controller.OnPasswordChanged, () =>
        {
            Tell("Your new password counts from now on");
            AccountSteps.Leave(
                Controller.Value.AnonymousUid is null ? AccountSteps.Details : AccountSteps.LoginEmail);
        });
        SubscribeUntilDestroy(Controller.OnError, error =>
        {
            if (!IsOnPage)
                Tell(new ErrorMessageWrapper().Describe(error).Message, "warning");
        });
        FollowCloud().LogErrors();
    }

    private static bool IsOnPage => RouterSingleton.CurrentUrl.StartsWith("account/", StringComparison.Ordinal);

    private static void Tell(string words, string icon = "check") =>
        ToastManager.Show(words, Looks.Icon(icon), position: ToastPosition.Bottom);

    /// Another learner's pages are no place to go on.
    private static void BeginAnew(string words)
    {
        AccountSteps.GoHome();
        Tell(words);
    }

    private async Task FollowCloud()
    {
        var accounts = (await ServiceManager.Get<Cloud>()).Accounts;
        SubscribeUntilDestroy(() => accounts.MailArrived += Show, () => accounts.MailArrived -= Show);
        var known = accounts.CurrentUser;
        SubscribeUntilDestroy(() => accounts.StateChanged += Compare, () => accounts.StateChanged -= Compare);
        var user = await ServiceManager.Get<IAuthenticatedUser>();
        var last = user.Value;
        SubscribeUntilDestroy(user, identity =>
        {
            if (identity is null && last is not null && !Controller.Value.Pending)
                FindSomebody(user, hadName: last.IsRegistered).LogErrors();
            last = identity;
        });

        // The link of a mail says nothing itself.
        void Compare()
        {
            var (before, now) = (known, known = accounts.CurrentUser);
            if (before?.Uid == now?.Uid && now is { IsEmailVerified: true }
                && (before?.Email, before?.IsEmailVerified) != (now.Email, true))
                Tell($"{now.Email} is confirmed");
        }
    }

    /// This computer is the mailbox, too, where no mail server is.
    private static void Show(Backend.Mail mail) => MessagePopup.Show(
        mail.Subject, $"A mail for {mail.To} has arrived on this computer.", "Open the link", "Later").Then(answer =>
        {
            if (answer.index == 0)
                Stage.Running.TellLink(mail.Link);
        });

    /// The session was ended on another device.
    private async Task FindSomebody(IAuthenticatedUser user, bool hadName)
    {
        if (_isFinding)
            return;
        _isFinding = true;
        Pauses pauses = new(1, LongestPause);
        while (Exists && user.Value is null)
        {
            await Task.Delay(pauses.Next(), Stage.Running.Clock.Provider);
            if (Exists && user.Value is null)
                await Controller.SignUpAnonymousAsync();
        }

        _isFinding = false;
        if (!Exists || !hadName)
            return;
        var answer = await MessagePopup.Show(
            "You are logged out here", "The password was changed, or the account deleted, on another device.",
            "Log in", "Later");
        if (answer.index == 0)
            AccountSteps.Open(AccountSteps.LoginEmail);
    }
}
