using Backend;
using Modules.Init;
using Tirro.UI;

namespace Tirro.Accounts;

/// <summary>The routes of the account's steps, navigation between them, and parts that they share.</summary>
internal static class AccountRoutes
{
    public const string LoginEmail = "loginEmail";
    public const string SignupEmail = "signupEmail";
    public const string Details = "details";
    public const string ChangeEmail = "changeEmail";
    public const string ChangeEmailReauthOK = "changeEmailReauthOK";
    public const string DeleteAccount = "deleteAccount";
    public const string DeleteReauthOK = "deleteReauthOK";
    public const string ForgotPassword = "forgotPassword";
    public const string ChangePassword = "changePassword";
    public const string ResetPassword = "resetPassword";

    private const string AccountPath = "account/";

    /// <summary>Whether accounts are on a server. Otherwise they are on this computer, which also shows their
    /// mails.</summary>
    public static bool AreAccountsOnServer => ServiceManager.GetInstance<Cloud>() is { IsServer: true };

    /// <summary>Builds the panel of a step. The question is its heading, and the text stands below that.</summary>
    public static SceneObject BuildPanel(
        string title, Action back, string question, string text, params IEnumerable<SceneObject> content) =>
        new("Step", active: false)
        {
            RectNode.Fill(), PageFrame.TitleBar(title, back),
            PageFrame.Column(PageFrame.TitleHeight, 32, 12,
            [
                new SceneObject("Question") { Parts.Label(question, "Heading 1") },
                new SceneObject("Words") { Parts.Label(text, "Body 1") }, .. content,
            ]),
        };

    /// <summary>Prepares a panel to fade in and out.</summary>
    public static SimpleAnimator Animate(SceneObject panel)
    {
        panel.Add(new Group());
        return panel.Fade(0.2f, 0.15f);
    }

    public static void Open(string step) => RouterSingleton.PushUrl(AccountPath + step);

    /// <summary>Replaces the current step, so that Back skips it.</summary>
    public static void Replace(string step) => RouterSingleton.ReplaceCurrentUrl(AccountPath + step, route: true);

    /// <summary>Opens a step after an operation is done, and removes the operation's steps from the history.</summary>
    public static void FinishAt(string step) => RouterSingleton.SetHistory(
        [AccountPath + step, .. RouterSingleton.Bookmark.SkipWhile(IsAccount)], route: true);

    /// <summary>Opens Home with an empty history, since another learner may be signed in now.</summary>
    public static void GoHome() => RouterSingleton.SetHistory(["home/"], route: true);

    private static bool IsAccount(string url) => url.StartsWith(AccountPath, StringComparison.Ordinal);
}
