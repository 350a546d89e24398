namespace Tirro.Shell;

/// <summary>The model of a content page that has no data of its own beside its JSON content.</summary>
public sealed record BrowserPageData(JsonNode? Content = null, string? Url = null) : IContentData
{
    public IContentData WithUrl(string? url) => this with { Url = url };

    public IContentData WithContent(JsonNode? content) => this with { Content = content };
}
