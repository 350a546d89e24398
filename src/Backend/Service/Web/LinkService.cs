using System.Net;

namespace Backend;

/// <summary>Resolves links that open the application, and creates links to share.</summary>
internal sealed class LinkService(CloudCore cloud)
{
    private const string Bearer = "Bearer";

    /// <summary>The length to which texts of an opened link are cut before they are recorded, since strangers can send
    /// any.</summary>
    private const int MaxTrackedLength = 300;

    public async Task<HttpResponseMessage> AnswerAsync(HttpRequestMessage request)
    {
        if (request.Method != HttpMethod.Post || request.Content is null)
            return WebResponses.Error(HttpStatusCode.MethodNotAllowed, "POST a JSON object.");
        var body = JsonNode.Parse(await request.Content.ReadAsByteArrayAsync());
        switch (request.RequestUri?.AbsolutePath)
        {
            case "/resolve":
                return WebResponses.Json(("url", await ResolveAsync(ReadLink(body), HostRouter.AddressOf(request))));
            case "/track":
                await TrackAsync(request, body);
                return WebResponses.Json(("status", "ok"));
            case "/generate":
                // Sharing needs no sign-in, but a token must be valid.
                if (request.Headers.Authorization is { Scheme: Bearer, Parameter: { Length: > 0 } token } &&
                    await cloud.Accounts.FindUserAsync(token) is null)
                {
                    return WebResponses.Error(HttpStatusCode.Unauthorized, "The token is not valid.");
                }
                // Without a server there is no web address to share, so the link opens the application directly.
                var server = request.Options.TryGetValue(HostRouter.ServerUrl, out var serverAddress)
                    ? serverAddress : CloudLinks.Scheme;
                var route = Uri.EscapeDataString(body["url"].AsText);
                return WebResponses.Json(("status", "ok"), ("link", $"{server}{CloudLinks.Shared}{route}"));
            case "/check":
                // Links that were opened before the installation aren't kept.
                return WebResponses.Json(("links", JsonNode.Object()));
            default:
                return WebResponses.Error(HttpStatusCode.NotFound, "There is no such operation.");
        }
    }

    /// <summary>Resolves a link that contains its route, without a network. Returns null for other links, and for any
    /// other request.</summary>
    public static async Task<HttpResponseMessage?> ResolveOfflineAsync(HttpRequestMessage request)
    {
        if (request is not { RequestUri.AbsolutePath: "/resolve", Content: { } content })
            return null;
        try
        {
            var link = ReadLink(JsonNode.Parse(await content.ReadAsByteArrayAsync()));
            return IsConfirmation(link) ? null : WebResponses.Json(("url", RouteOf(link)));
        }
        catch (FormatException)
        {
            // Let the server answer what is wrong.
            return null;
        }
    }

    private static string ReadLink(JsonNode body) => body["link"].AsText.TrimStart('/');

    private static bool IsConfirmation(string link) => link.StartsWith(CloudLinks.Confirm, StringComparison.Ordinal);

    /// <summary>Returns the route to which a link leads. A shared link contains it; any other link is a route
    /// itself.</summary>
    private static string RouteOf(string link) => link.StartsWith(CloudLinks.Shared, StringComparison.Ordinal)
        ? Uri.UnescapeDataString(link[CloudLinks.Shared.Length..])
        : link;

    private static string Truncate(string text) => text[..Math.Min(text.Length, MaxTrackedLength)];

    private Task TrackAsync(HttpRequestMessage request, JsonNode body)
    {
        var address = HostRouter.AddressOf(request);
        var device = request.Headers.TryGetValues(CloudProtocol.DeviceHeader, out var tokens) ? tokens.First() : "";
        var parameters = JsonNode.Object(
            [("link", Truncate(body["link"].AsText)), ("type", Truncate(body["type"].AsText))]);
        return cloud.CommitAsync(address, () => !cloud.DiskQuota.CountTrackedLink(address) ? null
            : cloud.Records.Add(Truncate(device), new CallData(CallData.CreateMap(
                ("time", cloud.Now), ("name", "link_tracked"), ("parameters", parameters.ToJson()),
                ("properties", "{}")))));
    }

    /// <summary>Returns the route of a link. If the link confirms an email address, confirms it first.</summary>
    private async Task<string> ResolveAsync(string link, string address)
    {
        if (!IsConfirmation(link))
            return RouteOf(link);
        try
        {
            await cloud.Accounts.ConfirmAsync(link[CloudLinks.Confirm.Length..], address);
            return CloudLinks.Confirmed;
        }
        catch (CloudException)
        {
            // That page tells the user. It is no error to log, since anybody may send any code.
            return CloudLinks.Expired;
        }
    }
}
