namespace Tirro.Browser;

/// <summary>What a content page shows: the document and its address. Documents are never changed in place; a page has
/// changed when another document has come.</summary>
public interface IContentData
{
    JsonNode? Content { get; }

    string? Url { get; }

    IContentData WithUrl(string? url);

    IContentData WithContent(JsonNode? content);
}
