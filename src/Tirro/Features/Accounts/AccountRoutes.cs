using Backend;
using Modules.Init;
using Tirro.UI;

namespace Tirro.Accounts;

/// <summary>What the steps of the account's page have in common, and the ways between them.</summary>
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

    private const string Account = "account/";

    /// <summary>Otherwise accounts are kept on this computer, which is their mailbox, too.</summary>
    public static bool AreOnServer => ServiceManager.GetInstance<Cloud>() is { IsServer: true };

    public static SceneObject Build(
        string title, Action back, string question, string words, params IEnumerable<SceneObject> content) =>
        new("Step", active: false)
        {
            RectNode.Fill(), PageFrame.TitleBar(title, back),
            PageFrame.Column(PageFrame.TitleHeight, 32, 12,
            [
                new SceneObject("Question") { Parts.Label(question, "Heading 1") },
                new SceneObject("Words") { Parts.Label(words, "Body 1") }, .. content,
            ]),
        };

    public static SimpleAnimator Animate(SceneObject panel)
    {
        panel.Add(new Group());
        return panel.Fade(0.2f, 0.15f);
    }

    public static void Open(string step) => RouterSingleton.PushUrl(Account + step);

    /// <summary>In place of the present step, which nobody wants to come back to.</summary>
    public static void Replace(string step) => RouterSingleton.ReplaceCurrentUrl(Account + step, route: true);

    /// <summary>What was begun is done: the way back leads past its steps.</summary>
    public static void Leave(string step) => RouterSingleton.SetHistory(
        [Account + step, .. RouterSingleton.Bookmark.SkipWhile(IsAccount)], route: true);

    /// <summary>Another learner may be signed in, to whom the places behind belong no longer.</summary>
    public static void GoHome() => RouterSingleton.SetHistory(["home/"], route: true);

    private static bool IsAccount(string url) => url.StartsWith(Account, StringComparison.Ordinal);
}
