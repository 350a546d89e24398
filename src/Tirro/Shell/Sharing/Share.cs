using Backend;
using Modules.Deeplinks;
using Modules.Init;
using Orvo.Remoting.Analytics;
using Tirro.UI;

namespace Tirro.Shell;

/// <summary>Hands a link to a place in the application on to somebody else.</summary>
public static class Share
{
    /// <summary>Texts are patterns, in which "{0}" is the first of the values that they are filled with.</summary>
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

    /// <summary>For a page, which has nothing more to do. What fails is told. The link takes a moment, and whoever taps
    /// again meanwhile wants no second one.</summary>
    public static async Task ShowSheet(string url, Metadata metadata)
    {
        var present = Stage.GetState<State>();
        if (present.IsSharing)
            return;
        present.IsSharing = true;
        try
        {
            await Deeplink(url, metadata);
        }
        catch (OperationCanceledException)
        {
            // The learner has thought better of it.
        }
        catch (Exception error)
        {
            Log.Error(Deeplinks.WithoutCode($"{error}"));
            ErrorToasts.Show("This can't be shared right now. Are you online?", "info", ToastPosition.Top);
        }
        finally
        {
            present.IsSharing = false;
        }
    }

    /// <summary>Ends with the way that the learner has chosen; a sheet that is put away cancels it.</summary>
    public static async Task<string> Deeplink(string url, Metadata metadata)
    {
        Deeplinks.Note("Share url: " + url);
        ShareEvent report = new() { Type = metadata.shareType, ShareId = metadata.shareId };
        try
        {
            var links = await ServiceManager.Get<Deeplinks>();
            var link = await links.CreateLink(url, await Token());
            Deeplinks.Note("Share linkUrl: " + link);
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

    /// <summary>Proves to the service who shares. Never logged.</summary>
    private static async Task<string> Token()
    {
        var accounts = (await ServiceManager.Get<Cloud>()).Accounts;
        if (accounts.CurrentUser is not null)
            return await accounts.GetTokenAsync();
        Deeplinks.Note("No Firebase user is currently signed in");
        return "";
    }

    private sealed class State
    {
        public bool IsSharing { get; set; }
    }
}
