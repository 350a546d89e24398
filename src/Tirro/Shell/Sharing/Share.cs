using Backend;
using Modules.Deeplinks;
using Modules.Init;
using Orvo.Remoting.Analytics;
using Tirro.UI;

namespace Tirro.Shell;

/// <summary>Shares links to pages of the application.</summary>
public static class Share
{
    /// <summary>What is shared. Its texts may hold placeholders such as "{0}", which <see cref="FormatWithParameters"/>
    /// fills in.</summary>
    public sealed record Metadata(
        string shareId = "", ShareType shareType = ShareType.Song, string title = "", string description = "",
        string imageUrl = "", string subject = "", string text = "", bool shortLink = false)
    {
        public Metadata FormatWithParameters(params object?[] values) => this with
        {
            title = string.Format(title, values),
            description = string.Format(description, values),
            subject = string.Format(subject, values),
            text = string.Format(text, values),
        };
    }

    /// <summary>Lets the learner share a link, and shows a message if that fails. Does nothing while another link is
    /// being shared.</summary>
    public static async Task ShowSheet(string url, Metadata metadata)
    {
        var state = Stage.GetState<State>();
        if (state.IsSharing)
            return;
        state.IsSharing = true;
        try
        {
            await Deeplink(url, metadata);
        }
        catch (OperationCanceledException)
        {
            // The learner has cancelled.
        }
        catch (Exception error)
        {
            Log.Error(Deeplinks.RedactSecrets($"{error}"));
            ErrorToasts.Show("This can't be shared right now. Are you online?", "info", ToastPosition.Top);
        }
        finally
        {
            state.IsSharing = false;
        }
    }

    /// <summary>Creates a link and shows the sheet to share it. Returns how it was shared, and throws an
    /// <see cref="OperationCanceledException"/> if it wasn't.</summary>
    public static async Task<string> Deeplink(string url, Metadata metadata)
    {
        Deeplinks.LogMessage("Share url: " + url);
        ShareEvent report = new() { Type = metadata.shareType, ShareId = metadata.shareId };
        try
        {
            var links = await ServiceManager.Get<Deeplinks>();
            var link = await links.CreateLink(url, await GetToken());
            Deeplinks.LogMessage("Share linkUrl: " + link);
            var (result, target) = await ShareSheet.Show(link, metadata.title, metadata.subject, metadata.text);
            if (result != ShareResult.Shared)
                throw new OperationCanceledException($"{result} {target}");
            report.ShareTarget = target;
            return target;
        }
        finally
        {
            Analytics.Track(report);
        }
    }

    /// <summary>The token that proves to the link service who shares. Must not be logged.</summary>
    private static async Task<string> GetToken()
    {
        var accounts = (await ServiceManager.Get<Cloud>()).Accounts;
        if (accounts.CurrentUser is not null)
            return await accounts.GetTokenAsync();
        Deeplinks.LogMessage("No Firebase user is currently signed in");
        return "";
    }

    private sealed class State
    {
        public bool IsSharing { get; set; }
    }
}
