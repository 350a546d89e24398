using Orvo.Remoting.Analytics;
using Orvo.Remoting.Storage;

namespace Orvo.Workflow;

/// <summary>Carries out what workflows do in the app. Workflows are small programs that are published on the server,
/// for instance to show a message to some learners.</summary>
public interface IWorkflowEffectDelegate
{
    /// <summary>Shows a popup from a template. The parameters replace its placeholders. Resolves with the button that
    /// closes the popup.</summary>
    Promise<(int Index, string? ButtonTitle)> ShowTemplate(
        string templateId, IReadOnlyDictionary<string, string> templateParameters, string templateXmlText,
        string triggerSource);

    void ShowToast(string message);

    void SendAnalyticsEvent(string evt, Dictionary<string, object?> paramDict);

    void SendAnalyticsEvent(ITypedEvent analyticsEvent);

    void SetAnalyticsUserProperty(string key, string? value);

    /// <summary>Opens a page of the app, or an external URL.</summary>
    void Route(string url);

    /// <summary>Returns a configuration value, or an empty text if there is none.</summary>
    Promise<string> GetConfigurationValue(string key);

    /// <summary>Provides the templates, each under its id with ".xml".</summary>
    IAssetProvider AssetProvider { get; }

    /// <summary>Resolves when new workflows can begin.</summary>
    Promise TriggerPromise { get; }
}
