namespace Tirro.Browser;

/// <summary>A content page without anything of its own.</summary>
public sealed record BrowserPageData(JsonNode? Content = null, string? Url = null) : IContentData
{
    public IContentData WithUrl(string? url) => this with { Url = url };

    public IContentData WithContent(JsonNode? content) => this with { Content = content };
}
