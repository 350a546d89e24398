using Modules.Deeplinks;
using Modules.Init;

namespace Orvo.UI;

public sealed partial class RouterSingleton
{
    /// <summary>Raised when a link from outside the app couldn't be opened.</summary>
    public SceneEvent OnLinkFailed { get; } = [];

    /// <summary>Raised when a page couldn't be opened from within the app.</summary>
    public SceneEvent OnPageFailed { get; } = [];

    /// <summary>Whether a query parameter only says how a link is opened, and doesn't concern the page.</summary>
    public static bool IsLinkOption(string? parameter) =>
        parameter is "type" or "push" or "displayLoader" or "waitForLogin";

    /// <summary>Opens a link, without waiting for it. Errors are logged and shown, but never thrown.</summary>
    public static async void HandleLink(string link)
    {
        try
        {
            await OpenLink(link);
        }
        catch (Exception error)
        {
            // No stack trace, which wouldn't help with a dead link.
            if (error is RouteNotFoundException)
                Log.Warning(Deeplinks.RedactSecrets($"Can't open {link} due to {error.Message}"));
            else
                Log.Error(Deeplinks.RedactSecrets($"{error}"));
            RegisteredInstance.OrNull()?.OnLinkFailed.Raise();
        }
    }

    private static async Task OpenLink(string link)
    {
        Deeplinks.LogMessage($"Router HandleLink: {link}");
        var url = Url.Parse(link);
        if (IsOn("waitForLogin"))
        {
            var user = await ServiceManager.Get<IAuthenticatedUser>();
            await user.WaitFor(static identity => identity is not null);
        }

        url.AddOrReplaceQueryParameter("type", "deeplink");
        var loader = IsOn("displayLoader") ? PopupManagerHelper.ShowLoader() : null;
        try
        {
            var opening = IsOn("push") ? PushUrl(url.ToString()) : Route(url.ToString());
            await opening.Catch(static _ => RegisteredInstance.OrNull()?.OnLinkFailed.Raise());
        }
        finally
        {
            if (loader is not null)
                PopupManagerHelper.DismissLoader(loader);
        }

        bool IsOn(string flag) => url.GetQueryFirstParameter(flag) == "true";
    }

    /// <summary>Whether a URL leads to the current entry of the history, however a link opens it.</summary>
    private static bool IsCurrentPage(string url)
    {
        return Current.Entry is { } current && WithoutLinkOptions(url) == WithoutLinkOptions(current.Url);

        static string WithoutLinkOptions(string url) => $"{Url.Parse(ReplaceUrlParameters(
            url, GetUrlParameters(url).Where(static pair => !IsLinkOption(pair.Name))))}";
    }

    private static string CanonicalizeOrReport(string url)
    {
        try
        {
            return CanonicalizeUrl(url);
        }
        catch
        {
            ReportFailed(url);
            throw;
        }
    }

    /// <summary>Raises <see cref="OnPageFailed"/>, but not for links and the first page, whose callers show errors
    /// themselves.</summary>
    private static void ReportFailed(string url)
    {
        if (RouterComponent.HasLocation && Url.Parse(url).GetQueryFirstParameter("type") != "deeplink")
            RegisteredInstance.OrNull()?.OnPageFailed.Raise();
    }
}
