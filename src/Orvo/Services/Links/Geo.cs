using System.Web;
using Backend;
using Modules.Init;
using Orvo.Remoting;

namespace Modules.Geo;

/// <summary>The place where the device is. What the country service doesn't know is empty.</summary>
public sealed record GeoInfo(string Country = "", string Region = "", string City = "")
{
    public override string ToString() => $"Country: {Country}, Region: {Region}, City: {City}";
}

/// <summary>Finds out in which country the device is, once per run.</summary>
public sealed class Geo
{
    private const string Prefix = "[debug][geo] ";
    private static readonly TimeSpan CallTimeout = TimeSpan.FromSeconds(30);

    private static State Current => Stage.GetState<State>();

    public static string BaseUrl
    {
        get => Current.BaseUrl;
        set => Current.BaseUrl = value;
    }

    /// <summary>The code of the country, or null until it is known.</summary>
    public static string? LastResolvedCountry => Current.Country;

    public static void CreateRecipe() => ServiceManager.AddRecipe(static () => new Geo());

    /// <summary>Returns the code of the country, such as "AT". Concurrent calls share a request. After a failure the
    /// next call tries again.</summary>
    /// <param name="t">The service that asks, for the log.</param>
    public static async Task<string> GetCountryAsync(Type? t = null)
    {
        LogMessage("GetCountryAsync");
        if (LastResolvedCountry is not null)
            return LastResolvedCountry;
        if (Current.Lookup is { } running)
            return await running;
        Promise<string> lookup = new();
        Current.Lookup = lookup;
        try
        {
            var service = await ServiceManager.DependOn<Geo>(t ?? typeof(App));
            lookup.TryResolve((await service.RequestInfo()).Country);
        }
        catch (Exception error)
        {
            lookup.TryReject(error);
        }

        Current.Lookup = null;
        return lookup.Value;
    }

    public async Task<GeoInfo> RequestInfo()
    {
        try
        {
            LogMessage("RequestInfo");
            var info = JsonRecord.FromJson<GeoInfo>(await CallEndpointGet("resolve")) ?? new();
            Current.Country = info.Country;
            LogMessage("lastResolvedCountry: " + info.Country);
            return info;
        }
        catch (Exception error)
        {
            LogOutput.Write(LogLevel.Error, $"{Prefix}RequestInfo failed, ex: {error}");
            throw;
        }
    }

    /// <summary>Tells the country service which user is on this device, so that it can store the country in their
    /// profile.</summary>
    public Task RequestUpdateProfiles(string app, string firebaseAuthUserToken) =>
        CallEndpointGet("updateProfiles", "app", app, "token", firebaseAuthUserToken);

    private static void LogMessage(string message) => LogOutput.Write(LogLevel.Message, Prefix + message);

    /// <summary>Calls the country service. The arguments are names and values in turn; empty ones are left
    /// out.</summary>
    private static async Task<JsonNode> CallEndpointGet(string endpoint, params IReadOnlyList<string?> args)
    {
        var query = HttpUtility.ParseQueryString("");
        for (var i = 0; i + 1 < args.Count; i += 2)
        {
            if (!string.IsNullOrEmpty(args[i]) && !string.IsNullOrEmpty(args[i + 1]))
                query[args[i]] = args[i + 1];
        }

        try
        {
            var client = Current.Client ??= NetworkResource.CreateClient(CallTimeout);
            // Logged without the query, which can contain a token.
            LogMessage("Making GET request to: " + BaseUrl + endpoint);
            using var response = await client.GetAsync(BaseUrl + endpoint + (query.Count > 0 ? "?" + query : ""));
            var text = await response.Content.ReadAsStringAsync();
            LogMessage("Response received: " + text);
            var answer = JsonNode.Parse(text);
            return answer["result"].AsText == "ok" ? answer : throw new InvalidDataException(text);
        }
        catch (Exception error)
        {
            throw new InvalidOperationException($"Endpoint {endpoint} retuned error: {error.Message}", error);
        }
    }

    private sealed class State
    {
        public HttpClient? Client { get; set; }
        public Promise<string>? Lookup { get; set; }
        public string BaseUrl { get; set; } = $"https://{CloudHosts.Country}/";
        public string? Country { get; set; }
    }
}
