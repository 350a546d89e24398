using System.Globalization;
using Modules.Init;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Accounts;

/// <summary>Shows the step of the account's page that the URL names.</summary>
public sealed class AccountsPageView : AccountsPageLink.SceneView, IPageOpened
{
    public string AccountPageUrlFormat { get; init; } = "account/{0}";

    /// <summary>Raised with the message for the learner and the error's code.</summary>
    public SceneEvent<string, int> OnAccountErrorEvent { get; init; } = new();

    public ErrorMessageWrapper ErrorMessageWrapper { get; init; } = new();

    public AccountsPageViewContent? Content => ContentViewObject?.Get<AccountsPageViewContent>();

    /// <summary>The code from a mail's link, or "".</summary>
    public string Code { get; private set; } = "";

    private AccountsPageDataSource Source => Object.Get<AccountsPageDataSource>()
        ?? throw new InvalidOperationException("The account's page has no data source.");

    public void Opened(Url address)
    {
        Code = address.GetQueryFirstParameter("code") ?? "";
        if (address.QueryContains("expired"))
            ErrorToasts.Show("That link was used before, or is too old");
        var page = address.Path.Trim('/');
        // The link can be opened on a computer without the account. With it, AccountNotices shows the confirmation.
        if (address.QueryContains("confirmed")
            && string.IsNullOrEmpty(ServiceManager.GetInstance<IAuthenticatedUser>()?.Value?.Email))
        {
            ToastManager.Show("Your email is confirmed", Theme.Icon("check"), position: ToastPosition.Bottom);
            page = AccountRoutes.LoginEmail;
        }

        Source.SetPage(page);
    }

    public override IMutableObservable<AccountsPageData> CreateViewModel()
    {
        ReactiveDataSource.Obtain(this, out IMutableObservable<AccountsPageData>? model);
        return model ?? base.CreateViewModel();
    }

    /// <summary>Opens a step of the page by the last part of its route.</summary>
    public void NavigateToSubPage(string page) =>
        RouterSingleton.PushUrl(string.Format(CultureInfo.InvariantCulture, AccountPageUrlFormat, page));

    public void DeleteAccountOrChangeEmail() => Content?.DeleteAccountOrChangeEmail();

    public void OnForgotPasswordEmailSent(string email) => Content?.ForgotPasswordEmailSent(email);

    public void OnEmailChanged(string email) => Content?.EmailChanged(email);

    public void OnLoginFailure(Exception error)
    {
        // The controller has logged unexpected errors with their stack traces.
        Log.Warning($"[Account] {error.Message}");
        var (message, code) = ErrorMessageWrapper.Describe(error);
        OnAccountError(message, code);
    }

    public void OnAccountError(string message, int code)
    {
        OnAccountErrorEvent.Raise(message, code);
        Content?.OnLoginFailure(message, code);
    }
}
