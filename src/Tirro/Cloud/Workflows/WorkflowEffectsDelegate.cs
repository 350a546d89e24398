using Modules.Init;
using Orvo.Remoting.Storage;

namespace Tirro.Shell;

using Promise = Orvo.Core.Promise;

/// <summary>Executes the effects of workflows in this application.</summary>
public sealed class WorkflowEffectsDelegate(IAssetProvider assetProvider) : WorkflowDelegateObject(assetProvider)
{
    private const string Push = "push";
    private const string Type = "type";

    /// <summary>Resolves when the splash and the onboarding are over. No workflow starts before.</summary>
    public override Promise TriggerPromise { get; } = new();

    /// <summary>Calls a function that shows a popup, at a moment at which that interrupts nobody, and again until the
    /// learner has answered.</summary>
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

    public void ReleaseTriggersLock() => TriggerPromise.TryResolve();

    private static string PageOf(string url)
    {
        var page = Url.Parse(url);
        page.RemoveQueryParameter(Push);
        page.RemoveQueryParameter(Type);
        return page.ToString();
    }

    private static async Task Open(string url)
    {
        var links = await ServiceManager.Get<DeeplinkConfiguration>();
        var address = links.RemovePrefix(url) ?? "";
        if (address.Contains(':'))
        {
            OpenOutside(address);
            return;
        }

        var page = Url.Parse(address);
        // If the page is open already, the learner would have to go back twice.
        var push = page.GetQueryFirstParameter(Push) == "true" && PageOf(address) != PageOf(RouterSingleton.CurrentUrl);
        page.AddOrReplaceQueryParameter(Type, "workflow");
        _ = push ? RouterSingleton.PushUrl(page.ToString()) : RouterSingleton.Route(page.ToString());
    }
}
