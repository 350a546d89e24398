using System.Net;

namespace Backend;

/// Resolves the links that open the application, and makes links to share.
internal sealed class LinkService(Cloud cloud)
{
    private const string SharePath = "/to/";

    public async Task<HttpResponseMessage> AnswerAsync(HttpRequestMessage request)
    {
        var body = request.Content is null ? JsonNode.Object() : JsonNode.Parse(await request.Content.ReadAsByteArrayAsync());
        var answer = JsonNode.Object();
        switch (request.RequestUri!.AbsolutePath)
        {
            case "/resolve":
                answer["url"] = Resolve(body["link"].AsText);
                break;
            case "/track":
                cloud.Records.LogEvent("link_tracked", [new("link", body["link"].AsText), new("type", body["type"].AsText)]);
                answer["status"] = "ok";
                break;
            case "/generate":
                answer["status"] = "ok";
                answer["link"] = $"https://{CloudHosts.Links}{SharePath}{Uri.EscapeDataString(body["url"].AsText)}";
                break;
            case "/check":
                answer["links"] = JsonNode.Object();
                break;
            default:
                return new(HttpStatusCode.NotFound);
        }

        return new() { Content = new StringContent(answer.ToJson()) };
    }

    /// A shared link carries its route; any other link is one.
    private static string Resolve(string link) =>
        link.StartsWith(SharePath, StringComparison.Ordinal) ? Uri.UnescapeDataString(link[SharePath.Length..]) : link.TrimStart('/');
}
