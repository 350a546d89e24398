using Backend;
using Orvo.Remoting;

namespace Modules.Init;

/// <summary>Executes the effects of workflows for an application that has no delegate of its own. Workflows may start
/// at once, and popups show the texts of their template.</summary>
public sealed class DefaultWorkflowDelegate()
    : WorkflowDelegateObject(NetworkResource.CreateUrlPrefixAssetProvider(TemplateLocation))
{
    private const string TemplateLocation = $"https://{CloudHosts.Messages}/Templates/";

    public override Promise TriggerPromise { get; } = Promise.Resolved();

    public override Promise<(int Index, string? ButtonTitle)> ShowTemplate(
        string templateId, IReadOnlyDictionary<string, string> templateParameters, string templateXmlText,
        string triggerSource) => ShowPopup(templateId, templateXmlText);

    public override void Route(string url)
    {
        if (url.Contains(':'))
            OpenOutside(url);
        else
            RouterSingleton.Route(url);
    }
}
