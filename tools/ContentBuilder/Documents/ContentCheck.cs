using System.Text.Json;
using System.Text.Json.Nodes;
using System.Web;
using ContentBuilder.Chords;
using ContentBuilder.Files;

namespace ContentBuilder.Documents;

/// <summary>Checks that everything exists that the delivered pages name: icons, colours, lessons, songs, and the
/// targets of links.</summary>
internal sealed class ContentCheck
{
    /// <summary>The pages of the application that a link opens by their names alone. The application is built after
    /// its content, so a new page has to be added here before content can link to it.</summary>
    private static readonly string[] Pages =
    [
        "", "home", "play", "tune", "settings", "chordlibrary", "profile", "streak", "challenge", "eartraining",
        "practicepage", "shop",
    ];

    private readonly string _authored, _rendered;
    private readonly CardTexts _texts;
    private readonly HashSet<string> _icons, _colours, _gradients, _patterns, _jams, _lessons;

    private ContentCheck(string authored, string rendered)
    {
        (_authored, _rendered) = (authored, rendered);
        _icons = Names(Read(authored, "style/icons.json")["icons"]);
        var tokens = Read(authored, "style/tokens.json");
        (_colours, _gradients, _texts) = (Names(tokens["colors"]), Names(tokens["gradients"]), new(tokens));
        _patterns = Values(Read(authored, "music/strumming.json"), "id");
        _jams = Values(Read(authored, "music/loops.json")["jams"], "id");
        _lessons = Names(Read(rendered, "pages/activity_nodes.json"));
    }

    /// <summary>Returns all faults, each with its file and line. For a page that is made from the lessons, that is
    /// their file.</summary>
    public static IEnumerable<string> FindFaults(string authored, string rendered)
    {
        ContentCheck check = new(authored, rendered);
        return from folder in new[] { authored, rendered }
               let pages = Path.Combine(folder, "pages")
               from file in Directory.EnumerateFiles(pages, "*.json", SearchOption.AllDirectories)
               let page = Path.GetRelativePath(pages, file)
               // The ear training has its own words, and its own checks.
               where !page.StartsWith("ears", StringComparison.Ordinal)
               from fault in check.Faults(Read(folder, Path.Combine("pages", page)))
               let written = folder == authored ? file : Path.Combine(authored, "path", "lessons.txt")
               select $"{LineOf(fault, written) ?? page}: {fault}";
    }

    /// <summary>Returns the file and the line of a fault, or null if it isn't found. The fault quotes the wrong text.
    /// Its key may stand before it, and a lesson's number before its title.</summary>
    private static string? LineOf(string fault, string file)
    {
        var quoted = fault.Split('"');
        var (key, text) = ($"\"{quoted[0].TrimEnd().Split(' ')[^1]}\"", quoted[1]);
        if (text.Split(". ", 2) is [var number, var title] && number.All(char.IsDigit))
            text = title;
        var lines = File.ReadAllLines(file);
        // The same text can be right under another key.
        var index = Array.FindIndex(lines, line => line.Contains(key, StringComparison.Ordinal) && HasText(line));
        if (index < 0)
            index = Array.FindIndex(lines, HasText);
        return index < 0 ? null : $"{Path.GetFileName(file)}, line {index + 1}";

        bool HasText(string line) => line.Contains(text, StringComparison.Ordinal);
    }

    private IEnumerable<string> Faults(JsonNode? node) => node switch
    {
        JsonArray items => items.SelectMany(Faults),
        JsonObject members =>
            _texts.FindTooLong(members).Concat(members.SelectMany(member => Faults(member.Key, member.Value))),
        _ => [],
    };

    private IEnumerable<string> Faults(string key, JsonNode? member)
    {
        if (member is not JsonValue value || value.GetValueKind() != JsonValueKind.String)
            return Faults(member);
        var text = value.GetValue<string>();
        return IsThere(key, text) ? [] : [Describe(key, text)];
    }

    private static string Describe(string key, string value) => $"there is no {key} \"{value}\""
        + (key.EndsWith("link", StringComparison.Ordinal) && value.TrimEnd('/').All(char.IsLetter)
            ? $" (a new page has to be added to {nameof(ContentCheck)}.{nameof(Pages)})" : "");

    private bool IsThere(string key, string value) => key switch
    {
        "icon" or "image_id" => _icons.Contains(value),
        "ground" or "colour" or "background_color" => _colours.Contains(value),
        "gradient" => _gradients.Contains(value),
        "unit" or "diploma_id" => _colours.Contains("accent-" + value) && _gradients.Contains("diploma-" + value),
        "data_link" => _lessons.Contains(value),
        "vimeo_id" => IsRendered("videos/" + value),
        "link" or "continue_link" or "tertiary_link" or "video_url" => Leads(value),
        _ => true,
    };

    private bool Leads(string address)
    {
        var parts = address.Split('?', 2);
        return parts[0].TrimEnd('/').Split('/') switch
        {
            ["learn"] => true,
            ["learn", var page] => IsRendered("pages/learn/" + page),
            // Only searches have a name here, which the page shows.
            ["play", _] => parts.Length > 1,
            ["diploma", var unit] => _gradients.Contains("diploma-" + unit),
            ["karaoke", var song, "player"] => IsRendered($"songs/{song}.json"),
            ["video", "vimeo", var video] => IsRendered("videos/" + video),
            ["video", "lesson", var list] => IsRendered("pages/video/lesson/" + list)
                && int.TryParse(HttpUtility.ParseQueryString(parts[^1])["p"], out var place) && place > 0
                && Read(_rendered, "pages/video/lesson/" + list)["content"]?.AsArray().Count >= place,
            ["practice", "strum" or "tempotrainer", var pattern] =>
                _patterns.Contains("strum-" + pattern) && HasChords(parts[^1]),
            // Without a name, it is the list of all.
            ["practice", "jam"] => true,
            ["practice", "jam", var jam] => _jams.Contains(jam),
            ["practice", "chord" or "chordminute" or "chordquiz", _] => HasChords(parts[^1]),
            [var page] => Pages.Contains(page),
            _ => false,
        };
    }

    private static bool HasChords(string query) =>
        HttpUtility.ParseQueryString(query)["chords"]?.Split(',') is { Length: > 0 } chords
        && chords.All(static chord => chord.Length > 0 && ChordName.Parse(chord) is var (root, type)
            && ChordName.Roots.Contains(root) && ChordShapes.Types.Contains(type));

    private bool IsRendered(string path) =>
        File.Exists(Path.Combine(_rendered, path)) || File.Exists(Path.Combine(_authored, path));

    private static JsonNode Read(string folder, string path) =>
        Authored.Read(folder, path, static json => JsonNode.Parse(json))
            ?? throw new FormatException($"{path} is empty.");

    private static HashSet<string> Names(JsonNode? node) =>
        [.. node?.AsObject().Select(static member => member.Key) ?? []];

    private static HashSet<string> Values(JsonNode? list, string key) =>
        [.. list?.AsArray().Select(item => item?[key]?.GetValue<string>()).OfType<string>() ?? []];
}
