using Backend;
using Modules.Init;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Accounts;

/// <summary>Tells what has become of the account, wherever the learner is.</summary>
public sealed class AccountNotices : LifecycleBehaviour
{
    public required AuthenticationController Controller { get; init; }

    protected override void StartStep()
    {
        SubscribeUntilDestroy(Controller.OnSignupSuccess, email =>
        {
            if (string.IsNullOrEmpty(email))
                return;
            ShowToast("Your progress is safe now");
            if (IsOnPage)
                AccountRoutes.Leave(AccountRoutes.Details);
        });
        SubscribeUntilDestroy(Controller.OnLoginSuccess, _ => ReturnToStart("Good to see you"));
        SubscribeUntilDestroy(Controller.OnLogoutSuccess, _ => ReturnToStart("You are logged out"));
        SubscribeUntilDestroy(Controller.OnAccountDeleted, () =>
        {
            ReturnToStart("Your account is gone");
            Controller.SignUpAnonymousAsync(isAsked: false).LogErrors();
        });
        SubscribeUntilDestroy(Controller.OnPasswordChanged, () =>
        {
            ShowToast("Your new password is set");
            AccountRoutes.Leave(
                Controller.Value.AnonymousUid is null ? AccountRoutes.Details : AccountRoutes.LoginEmail);
        });
        SubscribeUntilDestroy(Controller.OnError, error =>
        {
            if (!IsOnPage)
                ErrorToasts.Show(new ErrorMessageWrapper().Describe(error).Message);
        });
        SubscribeToCloud().LogErrors();
    }

    /// <summary>Mails to this address show themselves here, and not to somebody else on this computer.</summary>
    public static bool HasShownMailTo(string email) => Stage.GetState<State>().Addresses.Contains(email);

    private static bool IsOnPage => RouterSingleton.CurrentUrl.StartsWith("account/", StringComparison.Ordinal);

    private static void ShowToast(string words) =>
        ToastManager.Show(words, Theme.Icon("check"), position: ToastPosition.Bottom);

    /// <summary>Another learner's pages are no place to go on, nor is the song that they have left.</summary>
    private static void ReturnToStart(string words)
    {
        SuspendedActivity.Clear();
        AccountRoutes.GoHome();
        ShowToast(words);
    }

    private async Task SubscribeToCloud()
    {
        var accounts = (await ServiceManager.Get<Cloud>()).Accounts;
        SubscribeUntilDestroy(() => accounts.MailArrived += Show, () => accounts.MailArrived -= Show);
        var known = accounts.CurrentUser;
        SubscribeUntilDestroy(() => accounts.StateChanged += Compare, () => accounts.StateChanged -= Compare);

        // The link of a mail says nothing itself.
        void Compare()
        {
            var (before, now) = (known, known = accounts.CurrentUser);
            if (before?.Uid == now?.Uid && now is { IsEmailVerified: true }
                && (before?.Email, before?.IsEmailVerified) != (now.Email, true))
            {
                ShowToast($"{now.Email} is confirmed");
            }
        }
    }

    /// <summary>This computer is the mailbox, too, where no mail server is.</summary>
    private static void Show(Backend.Mail mail)
    {
        Stage.GetState<State>().Addresses.Add(mail.To);
        var stage = Stage.Running;
        var answer = ModalPopup.Show(
            PopupFrame.Medal("mail"), mail.Subject, "Here is your link. It works once.", "Open the link", "Later");
        stage.LinkOpened += CloseWhenUsed;
        answer.WhenSettled(() => stage.LinkOpened -= CloseWhenUsed);
        answer.Then(chosen =>
        {
            if (chosen.index == 0)
                stage.NotifyLink(mail.Link);
        });

        // The learner may also open it from the mail's file.
        void CloseWhenUsed(string link)
        {
            if (link == mail.Link)
                answer.TryResolve(new(-1, null));
        }
    }

    private sealed class State
    {
        public HashSet<string> Addresses { get; } = new(StringComparer.OrdinalIgnoreCase);
    }
}
