namespace Tirro.Browser;

/// <summary>The model of a content page: its document and its address. Documents are immutable, so another object means
/// other content.</summary>
public interface IContentData
{
    JsonNode? Content { get; }

    string? Url { get; }

    IContentData WithUrl(string? url);

    IContentData WithContent(JsonNode? content);
}
