using System.Text;
using Modules.Init;

namespace Tirro.Shell;

/// Mails to the people behind the application, and ratings in its store.
public static class Feedback
{
    private static readonly string Rule = new('-', 64);

    public static void SendFeedback(string applicationName, string platform) =>
        ServiceManager.Get<ISupportConfiguration>().Then(support =>
            ServiceManager.Get<IAuthenticatedUser>().Then(user =>
                ComposeFeedbackEmail(support, user.Value?.CommonUserId ?? "", applicationName, platform)));

    public static void ComposeFeedbackEmail(
        ISupportConfiguration support, string commonUserId, string applicationName, string platform)
    {
        var host = Stage.Running.Host;
        var subject = $"{applicationName} {platform} Feedback";
        var details = $"version: {host.Program.Version}, OS: {GetOS(host.Device.System)}, device: {host.Device.Model}, id: {commonUserId}\n";
        var body = $"\n\n{Rule}\n\n{details}\n\nBy contacting Velmora customer services you are agreeing upon associating your " +
            "email address with application data for the purpose of handling your feedback/support request.";
        host.OpenAddress($"mailto:{support.Email}?subject={Escape(subject)}&body={Escape(body)}");
    }

    /// Without the tag in brackets at its end.
    public static string GetOS(string description)
    {
        var tag = description.LastIndexOf('(');
        return (tag > 0 ? description[..tag] : description).Trim();
    }

    /// A desktop has no store that could ask for a review, so the application's page opens.
    public static void ForwardToStoreForRating(IAppIdentityConfiguration identity, string storePage) =>
        Stage.Running.Host.OpenAddress(storePage + "?id=" + Uri.EscapeDataString(identity.AndroidBundleId));

    private static string Escape(string text)
    {
        StringBuilder escaped = new();
        foreach (var part in Encoding.UTF8.GetBytes(text))
            if (part is > 32 and < 127 && !"$&+,/:;=?@\"<>#%{}|\\^~[]`".Contains((char)part))
                escaped.Append((char)part);
            else
                escaped.Append('%').Append(part.ToString("X2"));
        return escaped.ToString();
    }
}
