using Orvo.Remoting;
using Orvo.Remoting.Analytics;
using Orvo.Remoting.Storage;
using Orvo.Workflow;

namespace Modules.Init;

/// <summary>Executes the effects of workflows that are the same in every application.</summary>
public abstract class WorkflowDelegateObject(IAssetProvider assetProvider) : IWorkflowEffectDelegate
{
    public IAssetProvider AssetProvider => assetProvider;

    public abstract Promise TriggerPromise { get; }

    public abstract Promise<(int Index, string? ButtonTitle)> ShowTemplate(
        string templateId, IReadOnlyDictionary<string, string> templateParameters, string templateXmlText,
        string triggerSource);

    public abstract void Route(string url);

    public void ShowToast(string message) => ToastManager.Show(message, endsWithPage: true);

    public void SendAnalyticsEvent(string evt, Dictionary<string, object?> paramDict) =>
        Analytics.Track(evt, paramDict);

    public void SendAnalyticsEvent(ITypedEvent analyticsEvent) => Analytics.Track(analyticsEvent);

    public void SetAnalyticsUserProperty(string key, string? value) => Analytics.SetProperty(key, value);

    public Promise<string> GetConfigurationValue(string key) =>
        ServiceManager.Get<IRemoteConfig>().Then(config => config.GetString(key)).Catch(static _ => "");

    /// <summary>Shows a popup, and returns the pressed button. If the page is left before, the index is -1, and the
    /// title null.</summary>
    protected static Promise<(int Index, string? ButtonTitle)> ShowPopup(
        string templateId, string xml, IReadOnlyDictionary<string, string>? parameters = null, string? frame = null) =>
        PopupManagerHelper.Service
            .Then(popups => PopupManager.ResolveOnPageLeft(
                popups.ShowTemplate(templateId, Promise<string>.Resolved(xml), parameters, frame), new(-1, null)))
            .Then(static result => (result.index, result.buttonTitle));

    /// <summary>Opens a web or mail link outside of the application. Other links are refused.</summary>
    protected static void OpenOutside(string url)
    {
        if (!ExternalUrl.IsAllowed(url) || !Stage.Running.Host.OpenUrl(url))
            Log.Error($"A workflow's link can't be opened: {url}");
    }
}
