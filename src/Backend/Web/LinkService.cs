using System.Net;
using System.Net.Http.Headers;

namespace Backend;

/// <summary>Resolves the links that open the application, and makes links to share.</summary>
internal sealed class LinkService(CloudCore cloud)
{
    private const string Bearer = "Bearer";

    /// <summary>What is kept of a text in a record, which anybody may add.</summary>
    private const int LongestTracked = 300;

    public async Task<HttpResponseMessage> AnswerAsync(HttpRequestMessage request)
    {
        if (request.Method != HttpMethod.Post || request.Content is null)
            return WebAnswer.Error(HttpStatusCode.MethodNotAllowed, "POST a JSON object.");
        var body = JsonNode.Parse(await request.Content.ReadAsByteArrayAsync());
        switch (request.RequestUri?.AbsolutePath)
        {
            case "/resolve":
                return WebAnswer.Json(("url", await ResolveAsync(LinkIn(body))));
            case "/track":
                await TrackAsync(request, body);
                return WebAnswer.Json(("status", "ok"));
            case "/generate":
                // Somebody who is not signed in may share too, but nobody may pretend to be.
                if (request.Headers.Authorization is { Scheme: Bearer, Parameter: { Length: > 0 } token } &&
                    await cloud.Accounts.UidOfAsync(token) is null)
                    return WebAnswer.Error(HttpStatusCode.Unauthorized, "The token is not valid.");
                // On a computer by itself there is no address that others could reach: their own application opens it.
                var server = request.Options.TryGetValue(CloudWeb.Server, out var own) ? own : CloudLinks.Scheme;
                var route = Uri.EscapeDataString(body["url"].AsText);
                return WebAnswer.Json(("status", "ok"), ("link", $"{server}{CloudLinks.Shared}{route}"));
            case "/check":
                return WebAnswer.Json(("links", JsonNode.Object()));
            default:
                return WebAnswer.Error(HttpStatusCode.NotFound, "There is no such operation.");
        }
    }

    /// <summary>Most links say themselves where they lead, also without a network. Nothing for all others, and for
    /// whatever else is asked.</summary>
    public static async Task<HttpResponseMessage?> ResolveAloneAsync(HttpRequestMessage request)
    {
        if (request is not { RequestUri.AbsolutePath: "/resolve", Content: { } content })
            return null;
        try
        {
            var link = LinkIn(JsonNode.Parse(await content.ReadAsByteArrayAsync()));
            return IsWork(link) ? null : WebAnswer.Json(("url", RouteOf(link)));
        }
        catch (FormatException)
        {
            // The server says what is wrong with it.
            return null;
        }
    }

    private static string LinkIn(JsonNode body) => body["link"].AsText.TrimStart('/');

    private static bool IsWork(string link) => link.StartsWith(CloudLinks.Confirm, StringComparison.Ordinal);

    /// <summary>A shared link carries its route, and any other is a route itself.</summary>
    private static string RouteOf(string link) => link.StartsWith(CloudLinks.Shared, StringComparison.Ordinal)
        ? Uri.UnescapeDataString(link[CloudLinks.Shared.Length..])
        : link;

    private static string Beginning(string text) => text[..Math.Min(text.Length, LongestTracked)];

    private Task TrackAsync(HttpRequestMessage request, JsonNode body)
    {
        var address = request.Options.TryGetValue(CloudWeb.Place, out var place) ? place : "";
        var device = request.Headers.TryGetValues(CloudWeb.DeviceHeader, out var names) ? names.First() : "";
        var parameters = JsonNode.Object(
            [("link", Beginning(body["link"].AsText)), ("type", Beginning(body["type"].AsText))]);
        return cloud.RunAsync(() => !cloud.DiskQuota.CountTrackedLink(address) ? null : cloud.Commit(
            () => cloud.Records.Add(Beginning(device), new CallData(CallData.Of(
                ("time", cloud.Now), ("name", "link_tracked"), ("parameters", parameters.ToJson()),
                ("properties", "{}"))))));
    }

    /// <summary>One from a mail does its work first.</summary>
    private async Task<string> ResolveAsync(string link)
    {
        if (!IsWork(link))
            return RouteOf(link);
        try
        {
            await cloud.Accounts.ConfirmAsync(link[CloudLinks.Confirm.Length..]);
            return CloudLinks.Confirmed;
        }
        catch (CloudException)
        {
            // The page there says so. Anybody may ask for it, and as often as they like.
            return CloudLinks.Expired;
        }
    }
}
