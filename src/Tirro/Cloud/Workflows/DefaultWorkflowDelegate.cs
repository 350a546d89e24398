using Backend;
using Orvo.Remoting;
using Orvo.UI;

namespace Modules.Init;

using Promise = Orvo.Core.Promise;

/// <summary>For an application that brings none of its own. Workflows may begin at once, and a popup has its template's
/// words.</summary>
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
