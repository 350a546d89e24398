using System.Text;
using System.Web;
using Orvo.Remoting;

namespace Modules.Deeplinks;

public sealed partial class Deeplinks
{
    private static readonly TimeSpan CallTimeout = TimeSpan.FromSeconds(30);

    /// <summary>Returns the link in an install referrer, the text that an app store passes to a newly installed app. If
    /// there are only parameters of an advertising campaign, they become a route that does nothing.</summary>
    internal string? GetLaunchUrlFromInstallReferrer(string? referrer)
    {
        LogMessage("Install Referrer: " + referrer);
        if (string.IsNullOrEmpty(referrer))
            return null;
        // The referrer is a query string with encoded values.
        var parameters = HttpUtility.ParseQueryString(referrer);
        if (parameters["link"] is { Length: > 0 } encoded)
        {
            parameters.Remove("link");
            var link = HttpUtility.UrlDecode(encoded) + (parameters.Count > 0 ? "?" + parameters : "");
            LogMessage("Extracted url from installReferrer: " + link);
            return link;
        }

        if (parameters.Count == 0)
            return null;
        Deeplink.Value = "idle/?" + parameters;
        LogMessage("idleUrl from installReferrer: " + Deeplink.Value);
        return null;
    }

    /// <summary>Calls the link service. The arguments are names and values in turn. Returns null if the service can't
    /// be reached, or doesn't return an object.</summary>
    private async Task<JsonNode?> CallEndpoint(
        string endpoint, IReadOnlyList<KeyValuePair<string, string>> headers, params IReadOnlyList<string> args)
    {
        try
        {
            var body = JsonNode.Object();
            for (var i = 0; i + 1 < args.Count; i += 2)
                body[args[i]] = args[i + 1];
            using var client = NetworkResource.CreateClient(CallTimeout);
            foreach (var (name, value) in headers)
                client.DefaultRequestHeaders.Add(name, value);
            var endpointUrl = $"{HttpsScheme}{_config.Domain}/{endpoint}";
            LogMessage($"CallEndpoint {endpointUrl} with {body.ToJson()}");
            using StringContent content = new(body.ToJson(), Encoding.UTF8, "application/json");
            using var response = await client.PostAsync(endpointUrl, content);
            var text = await response.Content.ReadAsStringAsync();
            LogMessage($"CallEndpoint /{endpoint} response: {text}");
            var answer = JsonNode.Parse(text);
            return answer.Kind == JsonKind.Object ? answer : throw new FormatException("The answer is no object.");
        }
        catch (Exception error)
        {
            LogError(error.Message);
            return null;
        }
    }
}
