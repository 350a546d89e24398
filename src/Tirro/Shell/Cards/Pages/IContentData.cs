namespace Tirro.Shell;

/// <summary>The model of a content page: its URL, and its document, which is JSON with a list of items. Documents are
/// immutable, so another object means other content.</summary>
public interface IContentData
{
    JsonNode? Content { get; }

    string? Url { get; }

    IContentData WithUrl(string? url);

    IContentData WithContent(JsonNode? content);
}
