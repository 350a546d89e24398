using System.Text.Json;
using System.Text.Json.Nodes;
using ContentBuilder.Files;

namespace ContentBuilder.Documents;

/// <summary>A genre of songs. A song belongs to the genres that its tags name. The application reads the same
/// list.</summary>
internal sealed record Genre(string Title, string Icon, string Gradient, string? Short = null)
{
    public string Tag => Title.ToLowerInvariant();

    public static Genre[] ReadAll(string content) => Authored.Read(content, "music/genres.json",
        static json => JsonNode.Parse(json)?["genres"].Deserialize<Genre[]>(LoopBook.Strict)) is { Length: > 0 } all
            ? all : throw new FormatException("There are no genres in genres.json.");

    /// <summary>Writes a row with a card for each genre.</summary>
    public static JsonObject Cards(IEnumerable<Genre> genres) => new()
    {
        ["content"] = new JsonArray([.. genres.Select(static genre => new JsonObject
        {
            ["type"] = "genre", ["id"] = genre.Tag, ["tag"] = genre.Tag, ["title"] = genre.Short ?? genre.Title,
            ["icon"] = genre.Icon, ["gradient"] = genre.Gradient,
        })]),
    };
}
