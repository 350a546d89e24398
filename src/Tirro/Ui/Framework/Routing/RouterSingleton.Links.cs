using Modules.Deeplinks;
using Modules.Init;

namespace Orvo.UI;

/// Links from outside: from messages, the web and other programs.
public sealed partial class RouterSingleton
{
    /// Returns at once. What goes wrong with a link is logged; it must never end the application.
    public static async void HandleLink(string link)
    {
        try
        {
            await OpenLink(link);
        }
        catch (Exception error)
        {
            Log.Error(Deeplinks.WithoutCode($"{error}"));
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
        var loader = IsOn("displayLoader") ? ShowLoader() : null;
        try
        {
            await (IsOn("push") ? PushUrl(url.ToString()) : Route(url.ToString()));
        }
        finally
        {
            loader?.Reject(new PopupManager.CancelException());
        }

        bool IsOn(string flag) => url.GetQueryFirstParameter(flag) == "true";
    }

    /// A popup that never comes: the spinner turns in its place until it is called off.
    private static Promise<SceneObject> ShowLoader()
    {
        Promise<SceneObject> popup = new();
        PopupManager.Instance?.Enqueue(popup, new Promise());
        return popup;
    }
}
