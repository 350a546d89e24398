using Backend;
using Orvo.Remoting;
using Orvo.UI;

namespace Modules.Init;

using Promise = Orvo.Core.Promise;

/// <summary>The default delegate. Workflows may start at once, and popups show their template's own texts.</summary>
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
