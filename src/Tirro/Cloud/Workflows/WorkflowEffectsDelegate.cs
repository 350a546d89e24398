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

    /// <summary>Returns a promise for a moment at which a popup interrupts nobody.</summary>
    public Func<Promise> WaitForBreak { get; set; } = Promise.Resolved;

    /// <summary>Shows a popup. If the page is left before the learner has answered, it is shown again on another
    /// one.</summary>
    public override Promise<(int Index, string? ButtonTitle)> ShowTemplate(
        string templateId, IReadOnlyDictionary<string, string> templateParameters, string templateXmlText,
        string triggerSource) =>
        WaitForBreak().Then(() => ShowPopup(templateId, templateXmlText, templateParameters, "Default"))
            .Then(answer => answer.ButtonTitle is not null
                ? Promise<(int Index, string? ButtonTitle)>.Resolved(answer)
                : NextPage().Then(() => ShowTemplate(templateId, templateParameters, templateXmlText, triggerSource)));

    public override void Route(string url) => Open(url).LogErrors();

    public void ReleaseTriggersLock() => TriggerPromise.TryResolve();

    /// <summary>Waits for the next page, which tells whether the learner is in an activity there.</summary>
    private static Promise NextPage() => RouterSingleton.ReadyPromise.Then(static router =>
    {
        Promise opened = new();
        router.OnUrlOpened.AddListener(Follow);
        return opened;

        void Follow(string url)
        {
            router.OnUrlOpened.RemoveListener(Follow);
            opened.Resolve();
        }
    });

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
        var place = links.RemovePrefix(url) ?? "";
        if (place.Contains(':'))
        {
            OpenOutside(place);
            return;
        }

        var page = Url.Parse(place);
        // If the page is open already, the learner would have to go back twice.
        var push = page.GetQueryFirstParameter(Push) == "true" && PageOf(place) != PageOf(RouterSingleton.CurrentUrl);
        page.AddOrReplaceQueryParameter(Type, "workflow");
        _ = push ? RouterSingleton.PushUrl(page.ToString()) : RouterSingleton.Route(page.ToString());
    }
}
