using Orvo.Core;
using Orvo.Remoting.Analytics;
using Orvo.Remoting.Storage;

namespace Orvo.Workflow;

using Promise = Orvo.Core.Promise;

/// <summary>All that workflows can do to the application.</summary>
public interface IWorkflowEffectDelegate
{
    /// <summary>The caller has loaded the template. Its parameters are what the template's placeholders stand
    /// for.</summary>
    Promise<(int Index, string? ButtonTitle)> ShowTemplate(
        string templateId, IReadOnlyDictionary<string, string> templateParameters, string templateXmlText,
        string triggerSource);

    void ShowToast(string message);

    void SendAnalyticsEvent(string evt, Dictionary<string, object?> paramDict);

    void SendAnalyticsEvent(ITypedEvent analyticsEvent);

    void SetAnalyticsUserProperty(string key, string? value);

    /// <summary>Opens a page, or an address outside of the application.</summary>
    void Route(string url);

    /// <summary>Empty where there is no such value.</summary>
    Promise<string> GetConfigurationValue(string key);

    /// <summary>Has the templates, each under its id with ".xml".</summary>
    IAssetProvider AssetProvider { get; }

    /// <summary>Until then nothing new may begin.</summary>
    Promise TriggerPromise { get; }
}
