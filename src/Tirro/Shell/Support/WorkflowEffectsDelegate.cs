/*
 * Carries out what a server's workflow asks for by handing each request to the app's own services:
 * popups, toasts, analytics, remote configuration and the router. Services that have to be awaited
 * are reached through promises or a task, so the calls return before the work is done. Route has
 * the most logic: it starts Open, which removes the deeplink prefix and then either leaves the app
 * or goes to a page. TriggerPromise stays pending until ReleaseTriggersLock resolves it.
 */
using Modules.Init;
using Orvo.Remoting;
using Orvo.Remoting.Analytics;
using Orvo.Remoting.Storage;
using Orvo.Workflow;

namespace Tirro.Shell;

using Promise = Orvo.Core.Promise;

/// What workflows of the server may do here: show popups and toasts, open pages, report, read the configuration.
public sealed class WorkflowEffectsDelegate : IWorkflowEffectDelegate
{
    private const float ToastSeconds = 2;

    public required IAssetProvider AssetProvider { get; init; }

    /// Nothing happens above the splash or the onboarding.
    public Promise TriggerPromise { get; } = new();

    public Promise<(int Index, string? ButtonTitle)> ShowTemplate(
        string templateId, IReadOnlyDictionary<string, string> templateParameters, string templateXmlText,
        string triggerSource) =>
        PopupManagerHelper.Service
            .Then(popups => popups.ShowTemplate(
                templateId, Promise<string>.Resolved(templateXmlText), templateParameters, "Default"))
            .Then(static result => (result.index, result.buttonTitle));

    public void ShowToast(string message) => ToastManager.Show(message, duration: ToastSeconds);

    public void SendAnalyticsEvent(string evt, Dictionary<string, object?> paramDict) =>
        Analytics.Track(evt, paramDict);

    public void SendAnalyticsEvent(ITypedEvent analyticsEvent) => Analytics.Track(analyticsEvent);

    public void SetAnalyticsUserProperty(string key, string? value) => Analytics.SetProperty(key, value);

    /// Pages open here; of other addresses only those leave that a browser or a mail program takes.
    public void Route(string url) => Open(url).LogErrors();

    /// <summary>
    /// A failure to get the service or to read the key gives an empty string, so the caller has no
    /// rejection to handle.
    /// </summary>
    public Promise<string> GetConfigurationValue(string key) =>
        ServiceManager.Get<IRemoteConfig>().Then(config => config.GetString(key)).Catch(static _ => "");

    public void ReleaseTriggersLock() => TriggerPromise.TryResolve();

    private static async Task Open(string url)
    {
        var links = await ServiceManager.Get<DeeplinkConfiguration>();
        var place = links.RemovePrefix(url) ?? "";
        // What still has a colon without the prefix counts as an outside address, so a page's path
        // or query can't contain a bare one.
        if (place.Contains(':'))
        {
            // MayLeave comes first, so a refused address never reaches the host.
            if (!Address.MayLeave(place) || !Stage.Running.Host.OpenAddress(place))
                Log.Error("A workflow names an address that does not open from here.");
            return;
        }

        var page = Url.Parse(place);
        var push = page.GetQueryFirstParameter("push") == "true";
        // Replaces a type that the link brought along. With "push=true" the page is pushed,
        // otherwise routed, and both carry type=workflow.
        page.AddOrReplaceQueryParameter("type", "workflow");
        _ = push ? RouterSingleton.PushUrl(page.ToString()) : RouterSingleton.Route(page.ToString());
    }
}
