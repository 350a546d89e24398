using Modules.Deeplinks;
using Modules.Init;

namespace Orvo.UI;

/// <summary>Links from outside: from messages, the web and other programs.</summary>
public sealed partial class RouterSingleton
{
    /// <summary>A link could not be opened.</summary>
    public SceneEvent OnLinkFailed { get; } = [];

    /// <summary>Somebody who stands on a page wanted another one, and it could not be opened.</summary>
    public SceneEvent OnPageFailed { get; } = [];

    /// <summary>How a link wants to be opened stays in its address, and says nothing of the place.</summary>
    public static bool IsOfLink(string? parameter) =>
        parameter is "type" or "push" or "displayLoader" or "waitForLogin";

    /// <summary>Returns at once. What goes wrong with a link is logged and told; it must never end the
    /// application.</summary>
    public static async void HandleLink(string link)
    {
        try
        {
            await OpenLink(link);
        }
        catch (Exception error)
        {
            // Where a dead link was found to be dead helps nobody.
            if (error is RouteNotFoundException)
                Log.Warning(Deeplinks.WithoutCode($"Can't open {link} due to {error.Message}"));
            else
                Log.Error(Deeplinks.WithoutCode($"{error}"));
            RegisteredInstance.OrNull()?.OnLinkFailed.Raise();
        }
    }

    private static async Task OpenLink(string link)
    {
        Deeplinks.Note($"Router HandleLink: {link}");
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
            var pass = IsOn("push") ? PushUrl(url.ToString()) : Route(url.ToString());
            await pass.Catch(static _ => RegisteredInstance.OrNull()?.OnLinkFailed.Raise());
        }
        finally
        {
            if (loader is not null)
                PopupManagerHelper.DismissLoader(loader);
        }

        bool IsOn(string flag) => url.GetQueryFirstParameter(flag) == "true";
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

    /// <summary>Whoever opens a link or the first page tells of it in his own words.</summary>
    private static void ReportFailed(string url)
    {
        if (RouterComponent.HasLocation && Url.Parse(url).GetQueryFirstParameter("type") != "deeplink")
            RegisteredInstance.OrNull()?.OnPageFailed.Raise();
    }
}
