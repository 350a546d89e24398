using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Songs;

/// <summary>The search on the songs page, and the cards of what it has found, described in JSON.</summary>
public sealed record PlayPageViewModel(PlayPageData PlayPage, JsonNode? Content) : IContentData
{
    public string? Url => PlayPageData.ToUrl(PlayPage);

    public IContentData WithUrl(string? url) => this with { PlayPage = PlayPageData.FromUrl(url) };

    public IContentData WithContent(JsonNode? content) => this with { Content = content };
}
