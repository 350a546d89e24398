using Modules.Init;
using Orvo.Remoting.Storage;

namespace Modules.CloudWorkflows;

/// <summary>Executes the effects of workflows in this application.</summary>
public sealed class WorkflowEffectsDelegate(IAssetProvider assetProvider) : WorkflowDelegateObject(assetProvider)
{
    /// <summary>Resolves when the splash and the onboarding are over. No workflow starts before.</summary>
    public override Promise TriggerPromise { get; } = new();

    /// <summary>Calls the given function, which shows a popup, when that doesn't interrupt the learner, and again until
    /// they have answered it. By default, it is called at once.</summary>
    public Func<Func<Promise<(int Index, string? ButtonTitle)>>, Promise<(int Index, string? ButtonTitle)>> AskInBreak
    {
        get;
        set;
    } = static ask => ask();

    public override Promise<(int Index, string? ButtonTitle)> ShowTemplate(
        string templateId, IReadOnlyDictionary<string, string> templateParameters, string templateXmlText,
        string triggerSource) =>
        AskInBreak(() => ShowPopup(templateId, templateXmlText, templateParameters, "Default"));

    public override void Route(string url) => Open(url).LogErrors();

    /// <summary>Lets workflows start from now on.</summary>
    public void ReleaseTriggersLock() => TriggerPromise.TryResolve();

    private static async Task Open(string url)
    {
        var links = await ServiceManager.Get<DeeplinkConfiguration>();
        var target = links.RemovePrefix(url) ?? "";
        if (target.Contains(':'))
        {
            OpenOutside(target);
            return;
        }

        var page = Url.Parse(target);
        var push = page.GetQueryFirstParameter("push") == "true";
        page.AddOrReplaceQueryParameter("type", "workflow");
        _ = push ? RouterSingleton.PushUrl(page.ToString()) : RouterSingleton.Route(page.ToString());
    }
}
