using Modules.Init;
using Tirro.UI;

namespace Tirro.Shell;

/// <summary>Sends mails to support, and learners to the store for a rating.</summary>
public static class Feedback
{
    private static readonly string Separator = new('-', 64);

    public static void SendFeedback(string applicationName, string platform) =>
        ServiceManager.Get<ISupportConfiguration>().Then(support =>
            ServiceManager.Get<IAuthenticatedUser>().Then(user =>
                ComposeFeedbackEmail(support, user.Value?.CommonUserId ?? "", applicationName, platform)));

    public static void ComposeFeedbackEmail(
        ISupportConfiguration support, string commonUserId, string applicationName, string platform)
    {
        var host = Stage.Running.Host;
        var subject = $"{applicationName} {platform} Feedback";
        var details = $"version: {host.Program.Version}, OS: {GetOS(host.Device.System)}, " +
            $"device: {host.Device.Model}, id: {commonUserId}\n";
        var body = $"\n\n{Separator}\n\n{details}\n\n" +
            "By contacting Velmora customer services you are agreeing upon associating " +
            "your email address with application data for the purpose of handling your feedback/support request.";
        Mail.ShowPopup("Write to us", $"Our address is\n{support.Email}", support.Email, subject, body, support.Email);
    }

    /// <summary>Removes a tag in brackets at the end of the system's description.</summary>
    public static string GetOS(string description)
    {
        var tagStart = description.LastIndexOf('(');
        return (tagStart > 0 ? description[..tagStart] : description).Trim();
    }

    /// <summary>Opens the application's page in the store. Desktops have no dialog to rate it in place.</summary>
    public static void ForwardToStoreForRating(IAppIdentityConfiguration identity)
    {
        if (!Stage.Running.Host.OpenUrl(
                $"{Deployment.DownloadPage}?id={Uri.EscapeDataString(identity.AndroidBundleId)}"))
        {
            ErrorToasts.ShowUnavailablePage();
        }
    }
}
