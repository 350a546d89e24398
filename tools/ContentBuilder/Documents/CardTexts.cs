using System.Text.Json.Nodes;

namespace ContentBuilder.Documents;

/// <summary>Finds titles that don't fit their cards on the narrowest page.</summary>
internal sealed class CardTexts(JsonNode tokens)
{
    /// <summary>The width of the narrowest page without its margins. In a narrower window, the page is scaled
    /// down.</summary>
    private const float PageWidth = 412 - 2 * 20;

    /// <summary>The widths of the path's cards, which stand alternately at the left and at the right.</summary>
    private const float ModuleWidth = PageWidth - 100, LessonWidth = PageWidth - 60;

    private readonly Dictionary<string, TextStyle> _styles = [];

    /// <summary>The style of each text, and the space that its card leaves for it, by the type of the card's item and
    /// the key of the text.</summary>
    private static readonly Dictionary<(string Type, string Key), (string Style, float Width, int Lines)> Rooms = new()
    {
        [("learn_module", "title")] = ("Title 2", ModuleWidth - 104, 2),
        [("learn_unit_header", "content")] = ("Heading 2", PageWidth - 140, 1),
        [("featured", "title")] = ("Title 1", PageWidth - 144, 2),
        [("featured", "subtitle")] = ("Caption 1", PageWidth - 144, 1),
        [("way", "title")] = ("Title 1", PageWidth - 126, 1),
        [("way", "subtitle")] = ("Caption 1", PageWidth - 126, 1),
        [("heading", "content")] = ("Heading 3", PageWidth - 80, 1),
    };

    public IEnumerable<string> FindTooLong(JsonObject item)
    {
        // A lesson stands on the path with its number, and on the home page without.
        if (item.ContainsKey("lesson_number") && item["title"]?.GetValue<string>() is { } lesson)
        {
            return Check($"{item["lesson_number"]}. {lesson}", ("Title 2", LessonWidth - 148, 2))
                .Concat(Check(lesson, ("Heading 2", PageWidth - 140, 2)));
        }

        var type = item["type"] is JsonValue value ? value.GetValue<string>() : "";
        return Rooms.Where(room => room.Key.Type == type).SelectMany(
            room => item[room.Key.Key]?.GetValue<string>() is { } text ? Check(text, room.Value) : []);
    }

    private IEnumerable<string> Check(string text, (string Style, float Width, int Lines) room)
    {
        TextLayout layout = new(text, StyleOf(room.Style), room.Width);
        if (layout.LineCount > room.Lines || layout.Width > room.Width)
            yield return $"\"{text}\" is too long for its card";
    }

    private TextStyle StyleOf(string name)
    {
        if (_styles.TryGetValue(name, out var known))
            return known;
        var style = tokens["textStyles"]?[name] ?? throw new FormatException($"There is no text style \"{name}\".");
        return _styles[name] = new(
            style["size"]!.GetValue<float>(),
            Enum.Parse<FontWeight>(style["font"]!.GetValue<string>().Split('-')[1]),
            LetterSpacing: style["letterSpacing"]!.GetValue<float>());
    }
}
