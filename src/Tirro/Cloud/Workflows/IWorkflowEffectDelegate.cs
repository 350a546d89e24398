using Orvo.Core;
using Orvo.Remoting.Analytics;
using Orvo.Remoting.Storage;

namespace Orvo.Workflow;

using Promise = Orvo.Core.Promise;

/// All that workflows can do to the application.
public interface IWorkflowEffectDelegate
{
    /// The caller has loaded the template. Its parameters are what the template's placeholders stand for.
    Promise<(int Index, string? ButtonTitle)> ShowTemplate(
        string templateId, IReadOnlyDictionary<string, string> templateParameters, string templateXmlText,
        string triggerSource);

    void ShowToast(string message);

    void SendAnalyticsEvent(string evt, Dictionary<string, object?> paramDict);

    void SendAnalyticsEvent(ITypedEvent analyticsEvent);

    void SetAnalyticsUserProperty(string key, string? value);

    /// Opens a page, or an address outside of the application.
    void Route(string url);

    /// Empty where there is no such value.
    Promise<string> GetConfigurationValue(string key);

    /// Has the templates, each under its id with ".xml".
    IAssetProvider AssetProvider { get; }

    /// Until then nothing new may begin.
    Promise TriggerPromise { get; }
}
