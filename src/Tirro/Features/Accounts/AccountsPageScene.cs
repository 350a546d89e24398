using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Accounts;

/// <summary>Builds the account's page and connects its events.</summary>
internal static class AccountsPageScene
{
    public static PageEntry Entry { get; } = new("account", "Account", Build);

    private static SceneObject Build()
    {
        var controller = AuthenticationController.Instance;
        var analytics = AccountAnalytics.Instance;
        SceneObject page = new("Account page") { RectNode.Fill(), PageFrame.Background() };
        AccountsPageDataSource dataSource = new();
        AccountsPageView? view = null;
        view = new()
        {
            SceneData = new()
            {
                OnClose = { RouterSingleton.GoBack },
                OnSignUpWithEmail = { static () => AccountRoutes.Replace(AccountRoutes.SignupEmail) },
                OnSignupEmailCredentials =
                {
                    (_, _) => analytics.OnEnteredEmailCredentials(), controller.SignUp,
                },
                OnLogInWithEmail = { static () => AccountRoutes.Replace(AccountRoutes.LoginEmail) },
                OnLoginEmailCredentials =
                {
                    (_, _) => analytics.OnEnteredEmailCredentials(),
                    (email, password) => AccountConfirmations.LogIn(email, password).LogErrors(),
                },
                OnReauthenticateWithEmailCredentials = { controller.ReauthenticateEmail },
                OnReauthenticateWithGoogle = { () => controller.ReauthenticateWithGoogleAsync().LogErrors() },
                OnReauthenticateWithApple = { () => controller.ReauthenticateWithAppleAsync().LogErrors() },
                OnContinueWithGoogle = { analytics.OnContinueWithGoogle, controller.SignInWithGoogle },
                OnContinueWithApple = { analytics.OnContinueWithApple, controller.SignInWithApple },
                OnLogout = { analytics.OnLogout, AccountConfirmations.AskToLogOut },
                OnDidLogIn = { AccountRoutes.GoHome },
                OnStartAccountDelete = { static () => AccountRoutes.Open(AccountRoutes.DeleteAccount) },
                OnDeleteAccount = { controller.DeleteAccount },
                OnStartChangeEmail = { static () => AccountRoutes.Open(AccountRoutes.ChangeEmail) },
                OnForgotPassword = { controller.SendPasswordResetEmail },
                OnSetUserName = { name => controller.Username = name },
                OnSetPassword = { password => controller.Password = password },
            },
            ViewContainer = new(page, () =>
            {
                AccountsPageViewContent content = new(() => view?.Code ?? "");
                analytics.Subscribe(content);
                return content.Content;
            }),
        };
        page.Add(dataSource);
        page.Add(view);
        page.Add(new AccountsPageWiring { View = view, Source = dataSource, Controller = controller });
        return page;
    }
}

/// <summary>Passes the results of operations to the page while it is open.</summary>
internal sealed class AccountsPageWiring : LifecycleBehaviour
{
    public required AccountsPageView View { get; init; }

    public required AccountsPageDataSource Source { get; init; }

    public required AuthenticationController Controller { get; init; }

    protected override void EnableStep()
    {
        base.EnableStep();
        Source.OperationPending = Controller.Value.Pending;
        SubscribeUntilDisable(Controller.OnPendingOperation, pending => Source.OperationPending = pending);
        SubscribeUntilDisable(Controller.OnError, View.OnLoginFailure);
        SubscribeUntilDisable(Controller.OnReauthenticateSuccess, _ => View.DeleteAccountOrChangeEmail());
        SubscribeUntilDisable(Controller.OnPasswordResetEmailSent, View.OnForgotPasswordEmailSent);
        SubscribeUntilDisable(Controller.OnEmailChangeSuccess, email => View.OnEmailChanged(email ?? ""));
    }

    /// <summary>Clears the password, which is only kept for another try.</summary>
    protected override void DisableStep()
    {
        Controller.Password = null;
        base.DisableStep();
    }
}
