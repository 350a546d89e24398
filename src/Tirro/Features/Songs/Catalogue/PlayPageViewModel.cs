using Tirro.Model;

namespace Tirro.Browser;

/// <summary>What the page of songs shows: what is looked for, and the document found for it.</summary>
public sealed record PlayPageViewModel(PlayPageData PlayPage, JsonNode? Content) : IContentData
{
    public string? Url => PlayPageData.ToUrl(PlayPage);

    public IContentData WithUrl(string? url) => this with { PlayPage = PlayPageData.FromUrl(url) };

    public IContentData WithContent(JsonNode? content) => this with { Content = content };
}
