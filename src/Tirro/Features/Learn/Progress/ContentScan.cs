using Tirro.Model;

namespace Tirro.Learn;

/// <summary>Reads which lessons a page lists. It can run on any thread, as long as nobody changes the JSON of the page
/// and of the lessons.</summary>
internal sealed class ContentScan
{
    private readonly Func<string, JsonNode?> _lessonAt;
    private readonly Dictionary<string, LessonData> _lessons = [];

    private ContentScan(Func<string, JsonNode?> lessonAt) => _lessonAt = lessonAt;

    /// <summary>The lessons by URL, with the state that each should have at least.</summary>
    public IReadOnlyDictionary<string, LessonData> Lessons => _lessons;

    /// <summary>The module of the page, or "".</summary>
    public string Collection { get; private init; } = "";

    /// <summary>Whether all lessons of the page were found.</summary>
    public bool IsComplete { get; private set; } = true;

    public static ContentScan Of(JsonNode page, Func<string, JsonNode?> lessonAt)
    {
        var tracking = page["content_tracking"];
        ContentScan scan = new(lessonAt)
        {
            Collection = tracking["collection"] is { Kind: JsonKind.Text } name ? name.AsText : "",
        };
        if (tracking["scan_links"] is { Kind: JsonKind.Boolean, AsBool: true })
            scan.Read(page);
        if (tracking["content_id"] is { Kind: JsonKind.Text } contentId)
            scan.GetOrAddEntry(contentId.AsText).completion = ContentState.Visited;
        scan.Mark(tracking["mark"]);
        return scan;
    }

    private void Read(JsonNode item)
    {
        var lesson = item;
        if (item.Has("data_link"))
        {
            lesson = _lessonAt(item["data_link"].AsText) ?? JsonNode.Missing;
            IsComplete &= lesson.Exists;
        }

        var number = lesson["lesson_number"].AsInt;
        // Several lessons can lead to the same page, so each URL is recorded.
        foreach (var url in new[] { item["content_id"], item["data_link"], lesson["link"] })
        {
            if (url.AsText.Length > 0)
            {
                _lessons[ContentVisitData.GetUrlKey(url.AsText)] =
                    new() { number = number, completion = ContentState.Available };
            }
        }

        var content = item["content"];
        if (content.Kind == JsonKind.Object)
            Read(content);
        foreach (var nested in content.Items)
        {
            if (nested.Kind == JsonKind.Array)
            {
                foreach (var inner in nested.Items)
                    Read(inner);
            }
            else
            {
                Read(nested);
            }
        }
    }

    /// <summary>Applies the states that the page gives to some lessons. If it names a lesson that it doesn't list, the
    /// whole page is ignored.</summary>
    private void Mark(JsonNode marks)
    {
        foreach (var (url, state) in marks.Members)
        {
            if (!Enum.TryParse(state.AsText, ignoreCase: true, out ContentState completion))
                continue;
            if (!_lessons.TryGetValue(url, out var entry))
            {
                _lessons.Clear();
                return;
            }

            entry.completion = completion;
        }
    }

    private LessonData GetOrAddEntry(string url) =>
        _lessons.TryGetValue(url, out var entry) ? entry : _lessons[url] = new();
}
