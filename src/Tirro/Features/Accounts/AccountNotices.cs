using Backend;
using Modules.Init;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Accounts;

/// <summary>Shows on any page how an operation on the account has ended.</summary>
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
            if (IsPageOpen)
                AccountRoutes.FinishAt(AccountRoutes.Details);
        });
        SubscribeUntilDestroy(Controller.OnLoginSuccess, _ => ReturnToStart("Good to see you"));
        SubscribeUntilDestroy(Controller.OnLogoutSuccess, _ => StartNextLearner("You are logged out"));
        SubscribeUntilDestroy(Controller.OnAccountDeleted, () =>
        {
            StartNextLearner("Your account is gone");
            Controller.SignUpAnonymousAsync(showErrors: false).LogErrors();
        });
        SubscribeUntilDestroy(Controller.OnPasswordChanged, () =>
        {
            ShowToast("Your new password is set");
            AccountRoutes.FinishAt(
                Controller.Value.AnonymousUid is null ? AccountRoutes.Details : AccountRoutes.LoginEmail);
        });
        SubscribeUntilDestroy(Controller.OnError, error =>
        {
            if (!IsPageOpen)
                ErrorToasts.Show(new ErrorMessageWrapper().Describe(error).Message);
        });
        SubscribeToCloud().LogErrors();
    }

    /// <summary>Whether a mail to this email address was shown in a popup since the start. Mails to other learners of
    /// this computer aren't shown.</summary>
    public static bool HasShownMailTo(string email) => Stage.GetState<State>().Addresses.Contains(email);

    private static bool IsPageOpen => RouterSingleton.CurrentUrl.StartsWith("account/", StringComparison.Ordinal);

    private static void ShowToast(string message) =>
        ToastManager.Show(message, Theme.Icon("check"), position: ToastPosition.Bottom);

    /// <summary>Opens Home. The suspended activity is forgotten, since another learner may be signed in now.</summary>
    private static void ReturnToStart(string message)
    {
        SuspendedActivity.Clear();
        AccountRoutes.GoHome();
        ShowToast(message);
    }

    private static void StartNextLearner(string message)
    {
        ReturnToStart(message);
        TirroLogic.Instance?.Onboarding.AskNextLearner();
    }

    private async Task SubscribeToCloud()
    {
        var accounts = (await ServiceManager.Get<Cloud>()).Accounts;
        SubscribeUntilDestroy(() => accounts.MailArrived += ShowMail, () => accounts.MailArrived -= ShowMail);
        var user = accounts.CurrentUser;
        SubscribeUntilDestroy(
            () => accounts.StateChanged += OnStateChanged, () => accounts.StateChanged -= OnStateChanged);

        // Opening the link in a mail confirms the address, but shows nothing by itself.
        void OnStateChanged()
        {
            var previous = user;
            user = accounts.CurrentUser;
            if (user is not { IsEmailVerified: true } || previous?.Uid != user.Uid)
                return;
            if (!previous.IsEmailVerified || previous.Email != user.Email)
                ShowToast($"{user.Email} is confirmed");
        }
    }

    /// <summary>Shows a mail in a popup. Without a mail server, this is how mails arrive.</summary>
    private static void ShowMail(Backend.Mail mail)
    {
        Stage.GetState<State>().Addresses.Add(mail.To);
        var stage = Stage.Running;
        var answer = ModalPopup.Show(
            PopupFrame.Medal("mail"), mail.Subject, "Here is your link. It works once.", "Open the link", "Later");
        stage.LinkOpened += EndIfOpened;
        answer.Then(result =>
        {
            stage.LinkOpened -= EndIfOpened;
            if (result.index == 0)
                stage.NotifyLink(mail.Link);
        });

        // The learner may have copied the link, and open it from outside.
        void EndIfOpened(string link)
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
