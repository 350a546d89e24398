using System.Text.Json.Nodes;
using ContentBuilder.Files;
using ContentBuilder.Songs;

namespace ContentBuilder.Documents;

/// <summary>The songs, patterns, jams and icons that lessons can name.</summary>
/// <param name="PatternNames">The names of the strumming patterns by their numbers, such as "8-2".</param>
/// <param name="Jams">The chords of each jam by its name.</param>
internal sealed record PathWords(
    IReadOnlyCollection<Score> Songs, IReadOnlyDictionary<string, string> PatternNames,
    IReadOnlyDictionary<string, string[]> Jams, IReadOnlyCollection<string> Icons)
{
    public static PathWords Read(string content, IReadOnlyCollection<Score> songs)
    {
        return new(
            songs,
            Parse("music/strumming.json").AsArray().ToDictionary(
                static pattern => $"{pattern!["id"]}"["strum-".Length..], static pattern => $"{pattern!["name"]}"),
            Parse("music/loops.json")["jams"]!.AsArray().ToDictionary(
                static jam => $"{jam!["id"]}",
                static jam => jam!["tracks"]!.AsArray().SelectMany(static t => $"{t!["chords"]}".Split(' ')).ToArray()),
            [.. Parse("style/icons.json")["icons"]!.AsObject().Select(static icon => icon.Key)]);

        JsonNode Parse(string path) => Authored.Read(content, path, static json => JsonNode.Parse(json)!);
    }
}
