using Modules.Deeplinks;
using Modules.Init;
using Orvo.Core.User;
using Orvo.Music.Instrument;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Shell;

/// <summary>Opens the links that reach the application, one after the other.</summary>
public sealed class TirroDynamicLinkHandler : SingletonBehaviour<TirroDynamicLinkHandler>
{
    private const string LogPrefix = "[TirroDynamicLinkHandler]";

    /// <summary>Pending while a link is being opened.</summary>
    public static Promise DynamicLinkReadyPromise
    {
        get => Stage.GetState<State>().LatestHandled;
        private set => Stage.GetState<State>().LatestHandled = value;
    }

    /// <summary>Opens a link once all earlier ones were opened.</summary>
    public static void OnDynamicLinkActivated(string? link)
    {
        if (string.IsNullOrEmpty(link))
            return;
        var previous = DynamicLinkReadyPromise;
        if (previous.IsPending)
            Deeplinks.LogMessage($"{LogPrefix} Deeplink processing in progress, waiting: {link}");
        Promise handled = new();
        DynamicLinkReadyPromise = handled;
        previous.WhenSettled(() => OpenLink(link, handled));
    }

    protected override void OnStart()
    {
        base.OnStart();
        Begin().LogErrors();
    }

    private static async Task Begin()
    {
        try
        {
            var links = await ServiceManager.DependOn<Deeplinks>(typeof(TirroDynamicLinkHandler));
            if (links.Deeplink.Value is { Length: > 0 } pending)
            {
                Deeplinks.LogMessage($"{LogPrefix} Found pending deeplink: {pending}");
                links.Deeplink.Value = null;
                OnDynamicLinkActivated(pending);
            }

            links.UnresolvedLink.Subscribe(
                link =>
                {
                    if (string.IsNullOrEmpty(link))
                        return;
                    ShowError(ErrorToasts.ShowNoNetwork).LogErrors();
                    links.UnresolvedLink.Value = null;
                },
                ObservableSubscription.Hot);
            links.Deeplink.Subscribe(
                link =>
                {
                    if (string.IsNullOrEmpty(link))
                        return;
                    Deeplinks.LogMessage($"{LogPrefix} Received new deeplink: {link}");
                    OnDynamicLinkActivated(link);
                    links.Deeplink.Value = null;
                },
                ObservableSubscription.Cold);
        }
        catch (Exception error)
        {
            Log.Error($"{LogPrefix} Error initializing deeplink handler: {error}");
        }
    }

    /// <summary>Shows an error message once a page is open.</summary>
    private static async Task ShowError(Action show)
    {
        if (TirroLogic.Instance is not { } logic)
            return;
        await logic.AppReadyPromise;
        show();
    }

    /// <summary>Whether a link opens the developers' page, which can copy secrets and end the program. Anybody can send
    /// a learner a link.</summary>
    private static bool IsForDevelopers(string link) =>
        link.TrimStart('/').Split('/', '?')[0].Equals("developer", StringComparison.OrdinalIgnoreCase);

    private static async void OpenLink(string link, Promise handled)
    {
        try
        {
            Log.Attention(Deeplinks.RedactSecrets($"{LogPrefix} Received Firebase URL {link}"));
            if (!CompilerDirectives.DEVELOPMENT_BUILD && IsForDevelopers(link))
                ShowError(ErrorToasts.ShowInvalidLink).LogErrors();
            else if (link.Contains("?instrument=", StringComparison.Ordinal))
                InstrumentLink(link);
            else if (!await TryUseAsOnboarding(link) && !await TryUseAsFirstPage(link))
                RouterSingleton.HandleLink(WithBackNavigation(link));
        }
        catch (Exception error)
        {
            ReportFailure(error);
        }

        handled.Resolve();
    }

    /// <summary>Uses a link as the onboarding of a new learner. The path has to name one of our templates.</summary>
    private static async Task<bool> TryUseAsOnboarding(string link)
    {
        if (!link.Contains("onboarding=", StringComparison.Ordinal))
            return false;
        var user = await ServiceManager.DependOn<IAuthenticatedUser>(typeof(TirroDynamicLinkHandler));
        // Every learner gets an anonymous account before the first page.
        if (user.Value is not null && TirroLogic.Instance is not { Onboarding.IsOnboardingDue: true })
            return false;
        if (Url.Parse(link).GetQueryFirstParameter("onboarding") is { } path && TirroLogic.Instance is { } logic)
            logic.Onboarding.SetDeeplinkOnboardingOverride(TemplatePath.Accept(path));
        return true;
    }

    /// <summary>Uses a link as the first page, if that isn't open yet.</summary>
    private static async Task<bool> TryUseAsFirstPage(string link)
    {
        await RouterSingleton.ReadyPromise;
        Deeplinks.LogMessage("Dispatching on " + link);
        if (TirroLogic.Instance is not { AppReadyPromise.IsPending: true } logic)
            return false;
        logic.FirstPage.SetDeeplinkFirstPageOverride(link);
        return true;
    }

    /// <summary>Marks the link so that its page stays in the history.</summary>
    private static string WithBackNavigation(string link)
    {
        var url = Url.Parse(link);
        if (FirstPage.IsAbovePage(link) || url.QueryContains("push"))
            return link;
        url.AddOrReplaceQueryParameter("push", "true");
        return url.ToString();
    }

    /// <summary>Sets the learner's tuning, and then opens the link's page.</summary>
    private static void InstrumentLink(string link)
    {
        var url = Url.Parse(link);
        if (url.GetQueryFirstParameter("instrument") is not { Length: > 0 } instrument)
            return;
        // "ukulele" names no tuning.
        TuningType? tuning = instrument.Equals("ukulelebaritone", StringComparison.OrdinalIgnoreCase)
            ? TuningType.Baritone : null;
        if (url.GetQueryFirstParameter("type") is { } type)
        {
            if (!Enum.GetNames<TuningType>().Contains(type))
                return;
            tuning = Enum.Parse<TuningType>(type);
        }

        AwaitForProfileAndSetInstrument(tuning, link).LogErrors();
    }

    /// <summary>Sets the tuning, and opens the link's page. If the link names none, only a baritone is tuned
    /// anew.</summary>
    private static async Task AwaitForProfileAndSetInstrument(TuningType? tuning, string link)
    {
        try
        {
            var model = CoreModelLocator.CoreModel;
            await model.WaitFor(static m => m.ProfileLoaded);
            await ServiceManager.DependOn<UsageModel>(typeof(TirroDynamicLinkHandler));
            model.CursorInstrumentDefinitionData().Swap(instrument =>
                tuning is null && instrument.UkuleleTuning != TuningType.Baritone
                    ? instrument : new(tuning ?? TuningType.Standard));
            if (!await TryUseAsFirstPage(link))
                RouterSingleton.HandleLink(WithBackNavigation(link));
        }
        catch (Exception error)
        {
            ReportFailure(error);
        }
    }

    private static void ReportFailure(Exception error)
    {
        Log.Error(Deeplinks.RedactSecrets($"{LogPrefix} Error processing deeplink: {error}"));
        ErrorToasts.ShowInvalidLink();
    }

    private sealed class State
    {
        public Promise LatestHandled { get; set; } = Promise.Resolved();
    }
}
