using Modules.Init;
using Orvo.Remoting.Storage;

namespace Modules.CloudWorkflows;

/// <summary>Executes the effects of workflows in this application.</summary>
public sealed class WorkflowEffectsDelegate(IAssetProvider assetProvider) : WorkflowDelegateObject(assetProvider)
{
    private const string PushParameter = "push";
    private const string TypeParameter = "type";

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

    private static string PageOf(string url)
    {
        var page = Url.Parse(url);
        page.RemoveQueryParameter(PushParameter);
        page.RemoveQueryParameter(TypeParameter);
        return page.ToString();
    }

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
        // If the page is open already, the learner would have to go back twice.
        var push = page.GetQueryFirstParameter(PushParameter) == "true"
            && PageOf(target) != PageOf(RouterSingleton.CurrentUrl);
        page.AddOrReplaceQueryParameter(TypeParameter, "workflow");
        _ = push ? RouterSingleton.PushUrl(page.ToString()) : RouterSingleton.Route(page.ToString());
    }
}
