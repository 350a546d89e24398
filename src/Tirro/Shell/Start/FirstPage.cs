using Modules.Deeplinks;
using Modules.Init;
using Orvo.Core.Extensions.Promise;
using Orvo.Core.User;
using Orvo.Music.Instrument;
using Orvo.Remoting.Analytics;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Shell;

/// <summary>Decides which page comes first, and opens it.</summary>
public sealed class FirstPage(LaunchOptions options)
{
    private const int ConfigTimeoutSeconds = 10;
    private const string HomePage = "home/";
    private const string TunerPage = "tune/?hide_navigation=True";

    private string? _deeplinkFirstPage;
    private string? _pushMessageFirstPage;

    /// <summary>Resolves when the page is open.</summary>
    public Orvo.Core.Promise Opened { get; } = new();

    /// <summary>Whether the URL opens a layer above a page, or nothing at all, so that a page has to be open
    /// first.</summary>
    public static bool IsAbovePage(string url) => url.Split('/', '?')[0] is "popup" or "menu" or "event";

    /// <summary>Sets the page of a link that has opened the application. It has priority over that of a
    /// message.</summary>
    public void SetDeeplinkFirstPageOverride(string? url)
    {
        if (!string.IsNullOrEmpty(url) && !url.StartsWith("idle/", StringComparison.Ordinal))
            _deeplinkFirstPage = url;
    }

    /// <summary>Sets the page that a message from the cloud names.</summary>
    public void SetPushMessageFirstPageOverride(string? url) => _pushMessageFirstPage = url;

    /// <summary>Opens the first page as soon as the configuration and the learner's progress are loaded.</summary>
    public async Task Open(Orvo.Core.Promise modelReady)
    {
        try
        {
            await options.Ready.Timeout(ConfigTimeoutSeconds);
            if (options.Ready.IsPending)
                Log.Warning("Remote config initialization timed out, proceeding with default values");
            await modelReady;
            Analytics.Track("app_start");
            SetDeviceTypeUserProperty().LogErrors();
            // Links may still change the first page until here. Nothing is awaited after it, so that no link gets lost.
            var usage = await ServiceManager.DependOn<UsageModel>(typeof(TirroLogic));
            Open(_deeplinkFirstPage ?? _pushMessageFirstPage, usage.SessionCount);
            Opened.Resolve();
        }
        catch (Exception error)
        {
            Log.Error($"Error in StartAsync: {error}");
            Opened.TryReject(error);
        }
    }

    private void Open(string? requestedUrl, int sessions)
    {
        var isAbovePage = requestedUrl is not null && IsAbovePage(requestedUrl);
        _ = RouterSingleton.PushUrl(HomePage, route: isAbovePage);
        if (isAbovePage)
        {
            _ = RouterSingleton.Route(requestedUrl!);
            return;
        }

        if (requestedUrl is not null)
        {
            OpenOrStayHome(requestedUrl, onFailed: ErrorToasts.ShowInvalidLink);
            return;
        }

        OpenForLearner(sessions);
    }

    /// <summary>Opens the page that suits a new learner's answers, and Home for all others.</summary>
    public void OpenForLearner(int sessions = 1)
    {
        var firstPageVisited = CoreModelLocator.CoreModel.CursorProfileData().CursorFirstPageVisited();
        var pages = firstPageVisited.Value || sessions >= 2 ? [HomePage] : ChooseFirstPage().Split(',');
        for (var i = 0; i < pages.Length; i++)
            OpenOrStayHome(pages[i], isShown: i == pages.Length - 1);
        firstPageVisited.Reset(true);
    }

    /// <summary>Opens a page, or the current one again if there is no such page, which links and the configuration may
    /// name.</summary>
    private static void OpenOrStayHome(string page, bool isShown = true, Action? onFailed = null)
    {
        try
        {
            RouterSingleton.PushUrl(page, route: isShown).Catch(_ =>
            {
                onFailed?.Invoke();
                RouterSingleton.Route(RouterSingleton.CurrentUrl);
            });
        }
        catch (Exception error)
        {
            Log.Warning(Deeplinks.RedactSecrets($"The first page {page} can't be opened: {error.Message}"));
            onFailed?.Invoke();
            if (isShown)
                _ = RouterSingleton.Route(RouterSingleton.CurrentUrl);
        }
    }

    /// <summary>The page that a new learner sees first. May be several URLs, separated by commas, of which the last is
    /// shown.</summary>
    private string ChooseFirstPage()
    {
        var page = HomePage;
        var isBaritone = CoreModelLocator.CoreModel.Value.InstrumentDefinitionData.UkuleleTuning == TuningType.Baritone;
        var pageKey = isBaritone
            ? options.FirstPageAfterInstallBaritoneRemoteConfigKey : options.FirstPageAfterInstallRemoteConfigKey;
        if (options.TryGetRemoteOption(pageKey, out var configured))
            page = configured!;
        if (UserProps.TryGetUserProperty("user_skill_level", out var level) && GetSkillKey(level) is { } key
            && options.TryGetRemoteOption(key, out var pageForSkill))
        {
            Log.Message("DBG Set Start page exp " + page);
            page = pageForSkill!;
        }

        return Funnel5Experiment.IsEnabledAndTunerUser ? TunerPage : page;
    }

    private static string? GetSkillKey(string? answer) => answer switch
    {
        "I'm new to ukulele" => "t3_first_page_beginners",
        "I've played a little bit" or "I can play most songs" or "I'm an advanced player" =>
            "t3_first_page_nonbeginners",
        _ => null,
    };

    private static async Task SetDeviceTypeUserProperty()
    {
        try
        {
            var type = await DeviceManager.DeviceTypePromise;
            UserProps.SetUserProperty("device_type", type == DeviceType.Tablet ? "tablet" : "phone");
        }
        catch (Exception error)
        {
            Log.Error($"Failed to set device type user property: {error}");
        }
    }
}
