using System.Text.RegularExpressions;
using Modules.Init;
using Orvo.Remoting.Analytics;

namespace Modules.Deeplinks;

public sealed class DeeplinkEvent : ITypedEvent
{
    /// <summary>False for the link as it came, true for where it leads.</summary>
    public bool Resolved;
    [Explode]
    public string? Url;
    public DeeplinkType Type;
}

/// <summary>Turns links that open the application into routes, and makes links to share.</summary>
public sealed partial class Deeplinks
{
    public const string LAUNCHED_BEFORE_KEY = "Deeplinks.LaunchedBefore";

    private const string Web = "https://";

    /// <summary>Each half of a double click starts a program, which hands the link over in its own time.</summary>
    private const double DoublePressSeconds = 2;

    /// <summary>An event has room for no more, and what comes later in a link tells little.</summary>
    private const int MaxReportLength = 2000;

    private readonly IDeeplinksConfig _config;

    /// <summary>The link that was taken last, and when.</summary>
    private (string Link, double Time) _lastOpened = ("", 0);

    private Deeplinks(IDeeplinksConfig config) => _config = config;

    /// <summary>A link that begins so is handed over as it is, or is looked up without its prefix.</summary>
    public sealed record Scheme(string prefix, bool passAsIs = false);

    /// <summary>The route that waits to be followed. Whoever takes it clears it.</summary>
    public Observable<string?> Deeplink { get; } = new();

    /// <summary>The last link that needed a network to be looked up, and found none.</summary>
    public Observable<string?> Unreached { get; } = new();

    /// <summary>Where the link leads that has started the application; none if there was none.</summary>
    public Promise<string?> LaunchUrl { get; } = new();

    public static void CreateRecipe() => ServiceManager.AddRecipe(Recipe);

    /// <summary>The service is there before the first link is looked up.</summary>
    private static async Task<Deeplinks> Recipe()
    {
        Note("Recipe");
        Deeplinks service = new(await ServiceManager.DependOn<IDeeplinksConfig>(typeof(Deeplinks)));
        service.Init().LogErrors();
        return service;
    }

    /// <summary>A link to share that leads to a route; none if none could be made.</summary>
    public async Task<string?> CreateLink(string url, string bearer)
    {
        try
        {
            var answer = await CallEndpoint("generate", [new("Authorization", "Bearer " + bearer)], "url", url);
            if (answer?["status"].AsText == "ok")
                return TextOf(answer["link"]);
            Fail($"Failed to create link. Response: {answer?.ToJson()}");
        }
        catch (Exception error)
        {
            Fail("CreateLink error: " + error.Message);
        }

        return null;
    }

    internal static void Note(string message) =>
        LogOutput.Write(LogLevel.Message, "[Deeplinks] " + WithoutCode(message));

    private static void Fail(string message) => LogOutput.Write(LogLevel.Error, "[Deeplinks] " + WithoutCode(message));

    /// <summary>Links from mails carry a code that opens an account, others a token that signs somebody in. Those are
    /// for nobody who reads the log or the statistics.</summary>
    internal static string WithoutCode(string text) => Code().Replace(text, "***");

    /// <summary>Also where one link carries another, in which the signs are written as numbers.</summary>
    [GeneratedRegex("""
        (?<=(?:\b|%[0-9A-Fa-f]{2})(?:(?:code|token|password)(?:=|%(?:25)*3[Dd])|login-token(?:/|%(?:25)*2[Ff])))
        [^&#"\s\\]+
        """, RegexOptions.IgnorePatternWhitespace)]
    private static partial Regex Code();

    private static string? TextOf(JsonNode node) => node is { Exists: true, IsNull: false } ? node.AsText : null;

    private async Task Init()
    {
        var stage = Stage.Running;
        string? resolved = null;
        try
        {
            Note("Application.absoluteURL: " + stage.Host.Program.LaunchLink);
            var isFirstLaunch = !stage.Preferences.Has(LAUNCHED_BEFORE_KEY) || _config.EditorForceFirstLaunch;
            // An interrupted start counts as well.
            stage.Preferences.Set(LAUNCHED_BEFORE_KEY, 1);
            var link = await FindLaunchLink(stage.Host.Program.LaunchLink);
            Note("launchUrl = " + link);
            resolved = string.IsNullOrEmpty(link) ? link
                : await OpenDeeplink(link, isFirstLaunch ? DeeplinkType.Install : DeeplinkType.Launch);
        }
        catch (Exception error)
        {
            Fail("Launch link: " + error.Message);
        }

        LaunchUrl.Resolve(resolved);
        if (!string.IsNullOrEmpty(resolved))
            Deeplink.Value = resolved;
        var latest = Task.CompletedTask;
        stage.LinkOpened += url => latest = OnDeepLinkActivated(url, latest);
    }

    /// <summary>Only developers ask for the link of somebody who had no application yet. Anybody can leave one for all
    /// devices of a kind, and a link may sign in.</summary>
    private async Task<string?> FindLaunchLink(string launchLink)
    {
        if (_config.EditorLaunchUrl.Length > 0)
        {
            Note("Using EditorLaunchUrl: " + _config.EditorLaunchUrl);
            return _config.EditorLaunchUrl;
        }

        if (_config.EditorInstallReferrer.Length > 0)
        {
            Note("Using EditorInstallReferrer: " + _config.EditorInstallReferrer);
            return GetLaunchUrlFromInstallReferrer(_config.EditorInstallReferrer);
        }

        return launchLink.Length == 0 && _config.EditorForceFirstLaunch
            ? await RequestRemoteDeferredLinkAsync() : launchLink;
    }

    /// <summary>Whoever opens two links at once sees the second, however long the first takes to be looked
    /// up.</summary>
    private async Task OnDeepLinkActivated(string url, Task before)
    {
        Note("Application.deepLinkActivated: " + url);
        await before;
        // One from a mail works once, and would now be refused.
        if (url == _lastOpened.Link && Stage.Running.Clock.RealTime - _lastOpened.Time < DoublePressSeconds)
            return;
        try
        {
            var resolved = await OpenDeeplink(url, DeeplinkType.Running);
            Deeplink.Value = resolved;
            Note("Application.deepLinkActivated, resolved: " + resolved);
        }
        catch (Exception error)
        {
            Fail("Link: " + error.Message);
        }
    }

    private async Task<string?> OpenDeeplink(string url, DeeplinkType type)
    {
        var resolved = await ResolveDeeplink(url);
        Track(url, resolved, type);
        // One that could not be looked up may be tried again at once.
        if (resolved is null)
            Unreached.Value = url;
        else
            _lastOpened = (url, Stage.Running.Clock.RealTime);
        return resolved;
    }

    private async Task<string?> ResolveDeeplink(string url)
    {
        var scheme = _config.Schemes.FirstOrDefault(s => url.StartsWith(s.prefix, StringComparison.Ordinal));
        if (scheme is { passAsIs: true })
            return url;
        var link = scheme is not null ? url[scheme.prefix.Length..] : PathOf(url) ?? url;
        return await CallEndpoint("resolve", [], "link", link) is { } answer ? TextOf(answer["url"]) : null;
    }

    private static string? PathOf(string url) =>
        url.StartsWith(Web, StringComparison.Ordinal) && Uri.TryCreate(url, UriKind.Absolute, out var address)
            ? address.PathAndQuery
            : null;

    private static string Report(string url) => WithoutCode(url) is var text && text.Length > MaxReportLength
        ? text[..MaxReportLength] : text;

    private void Track(string url, string? urlResolved, DeeplinkType type)
    {
        Analytics.Track(new DeeplinkEvent { Url = Report(url), Type = type });
        if (!string.IsNullOrEmpty(urlResolved))
            Analytics.Track(new DeeplinkEvent { Url = Report(urlResolved), Type = type, Resolved = true });
        if (PathOf(url) is { } path)
        {
            CallEndpoint("track", [], "link", WithoutCode(path), "type", type.ToString().ToLowerInvariant())
                .LogErrors();
        }
    }
}
