using System.Text.RegularExpressions;
using Modules.Init;
using Orvo.Remoting.Analytics;

namespace Modules.Deeplinks;

/// <summary>Reports a link that was opened.</summary>
public sealed class DeeplinkEvent : ITypedEvent
{
    /// <summary>Whether <see cref="Url"/> is the resolved route instead of the original link.</summary>
    public bool Resolved;
    [Explode]
    public string? Url;
    public DeeplinkType Type;
}

/// <summary>Converts links that open the app to routes, which are URLs of its pages, and creates links to share. A link
/// that was opened in the browser before the app was installed is found by a fingerprint of the device, which the
/// browser can compute as well.</summary>
public sealed partial class Deeplinks
{
    public const string LAUNCHED_BEFORE_KEY = "Deeplinks.LaunchedBefore";

    private const string HttpsScheme = "https://";

    /// <summary>If the same link is opened again within this time, it is ignored, since a double click starts the
    /// program twice.</summary>
    private const double DoublePressSeconds = 2;

    /// <summary>How many characters of a link are reported at most.</summary>
    private const int MaxReportLength = 2000;

    private readonly IDeeplinksConfig _config;

    /// <summary>The last opened link and its time.</summary>
    private (string Link, double Time) _lastOpened = ("", 0);

    private Deeplinks(IDeeplinksConfig config) => _config = config;

    /// <summary>A prefix of links that open the app.</summary>
    /// <param name="prefix">The prefix, which is removed before the link is resolved.</param>
    /// <param name="passAsIs">Whether the link is used unchanged as the route instead.</param>
    public sealed record Scheme(string prefix, bool passAsIs = false);

    /// <summary>The route to be opened. The code that opens it sets this to null.</summary>
    public Observable<string?> Deeplink { get; } = new();

    /// <summary>The last link that couldn't be resolved, for instance because there was no network.</summary>
    public Observable<string?> UnresolvedLink { get; } = new();

    /// <summary>Resolves with the route of the link that has started the app, or null.</summary>
    public Promise<string?> LaunchUrl { get; } = new();

    public static void CreateRecipe() => ServiceManager.AddRecipe(Recipe);

    /// <summary>Creates the service, which is ready even before the link that started the app is resolved.</summary>
    private static async Task<Deeplinks> Recipe()
    {
        LogMessage("Recipe");
        Deeplinks service = new(await ServiceManager.DependOn<IDeeplinksConfig>(typeof(Deeplinks)));
        service.Init().LogErrors();
        return service;
    }

    /// <summary>Creates a link to share for a route. Returns null if that fails.</summary>
    /// <param name="url">The route.</param>
    /// <param name="bearer">The token that proves to the link service who is signed in.</param>
    public async Task<string?> CreateLink(string url, string bearer)
    {
        try
        {
            var answer = await CallEndpoint("generate", [new("Authorization", "Bearer " + bearer)], "url", url);
            if (answer?["status"].AsText == "ok")
                return TextOf(answer["link"]);
            LogError($"Failed to create link. Response: {answer?.ToJson()}");
        }
        catch (Exception error)
        {
            LogError("CreateLink error: " + error.Message);
        }

        return null;
    }

    internal static void LogMessage(string message) =>
        LogOutput.Write(LogLevel.Message, "[Deeplinks] " + RedactSecrets(message));

    private static void LogError(string message) =>
        LogOutput.Write(LogLevel.Error, "[Deeplinks] " + RedactSecrets(message));

    /// <summary>Removes codes that open an account and tokens for signing in, which mustn't get into logs and
    /// analytics.</summary>
    internal static string RedactSecrets(string text) => SecretPattern().Replace(text, "***");

    /// <summary>Also matches codes in a link inside another link, where "=" and "/" are percent-encoded.</summary>
    [GeneratedRegex("""
        (?<=(?:\b|%[0-9A-Fa-f]{2})(?:(?:code|token|password)(?:=|%(?:25)*3[Dd])|login-token(?:/|%(?:25)*2[Ff])))
        [^&#"\s\\]+
        """, RegexOptions.IgnorePatternWhitespace)]
    private static partial Regex SecretPattern();

    private static string? TextOf(JsonNode node) => node is { Exists: true, IsNull: false } ? node.AsText : null;

    private async Task Init()
    {
        var stage = Stage.Running;
        string? resolved = null;
        try
        {
            LogMessage("Application.absoluteURL: " + stage.Host.Program.LaunchLink);
            var isFirstLaunch = !stage.Preferences.Has(LAUNCHED_BEFORE_KEY) || _config.EditorForceFirstLaunch;
            // Stored now, so that an interrupted first start counts as well.
            stage.Preferences.Set(LAUNCHED_BEFORE_KEY, 1);
            var link = await FindLaunchLink(stage.Host.Program.LaunchLink);
            LogMessage("launchUrl = " + link);
            resolved = string.IsNullOrEmpty(link) ? link
                : await OpenDeeplink(link, isFirstLaunch ? DeeplinkType.Install : DeeplinkType.Launch);
        }
        catch (Exception error)
        {
            LogError("Launch link: " + error.Message);
        }

        LaunchUrl.Resolve(resolved);
        if (!string.IsNullOrEmpty(resolved))
            Deeplink.Value = resolved;
        var latest = Task.CompletedTask;
        stage.LinkOpened += url => latest = OnDeepLinkActivated(url, latest);
    }

    /// <summary>Returns the link that has started the app, or the one that a developer has configured. A link from
    /// before the installation is only looked up for developers: anybody could leave one for all similar devices, and a
    /// link can sign in.</summary>
    private async Task<string?> FindLaunchLink(string launchLink)
    {
        if (_config.EditorLaunchUrl.Length > 0)
        {
            LogMessage("Using EditorLaunchUrl: " + _config.EditorLaunchUrl);
            return _config.EditorLaunchUrl;
        }

        if (_config.EditorInstallReferrer.Length > 0)
        {
            LogMessage("Using EditorInstallReferrer: " + _config.EditorInstallReferrer);
            return GetLaunchUrlFromInstallReferrer(_config.EditorInstallReferrer);
        }

        return launchLink.Length == 0 && _config.EditorForceFirstLaunch
            ? await RequestRemoteDeferredLinkAsync() : launchLink;
    }

    /// <summary>Opens links in the order in which they arrive, even if an earlier one takes longer to be
    /// resolved.</summary>
    private async Task OnDeepLinkActivated(string url, Task previous)
    {
        LogMessage("Application.deepLinkActivated: " + url);
        await previous;
        // Links from mails work only once, so the second click would fail.
        if (url == _lastOpened.Link && Stage.Running.Clock.RealTime - _lastOpened.Time < DoublePressSeconds)
            return;
        try
        {
            var resolved = await OpenDeeplink(url, DeeplinkType.Running);
            Deeplink.Value = resolved;
            LogMessage("Application.deepLinkActivated, resolved: " + resolved);
        }
        catch (Exception error)
        {
            LogError("Link: " + error.Message);
        }
    }

    private async Task<string?> OpenDeeplink(string url, DeeplinkType type)
    {
        var resolved = await ResolveDeeplink(url);
        Track(url, resolved, type);
        // A link that couldn't be resolved can be tried again at once.
        if (resolved is null)
            UnresolvedLink.Value = url;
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
        url.StartsWith(HttpsScheme, StringComparison.Ordinal) && Uri.TryCreate(url, UriKind.Absolute, out var parsed)
            ? parsed.PathAndQuery
            : null;

    private static string Shorten(string url) => RedactSecrets(url) is var text && text.Length > MaxReportLength
        ? text[..MaxReportLength] : text;

    private void Track(string url, string? urlResolved, DeeplinkType type)
    {
        Analytics.Track(new DeeplinkEvent { Url = Shorten(url), Type = type });
        if (!string.IsNullOrEmpty(urlResolved))
            Analytics.Track(new DeeplinkEvent { Url = Shorten(urlResolved), Type = type, Resolved = true });
        if (PathOf(url) is { } path)
        {
            CallEndpoint("track", [], "link", RedactSecrets(path), "type", type.ToString().ToLowerInvariant())
                .LogErrors();
        }
    }
}
