/*
 * Supplies a fixed catalogue of five songs from memory, so searches run without files or a
 * network. Index builds a search index from it at once, while Service starts a MusicContentService
 * for the locale "DE" and returns a task that the caller has to wait for. Each call makes its own
 * provider, so tests share no state through them.
 */
using Modules.Content.Music;
using Modules.Content.Search;
using Orvo.Music.Strum;

namespace Pages.Tests;

/// <summary>A small catalogue for searches.</summary>
internal sealed class TestSongs : IMusicContentProvider
{
    /// <summary>
    /// Song 9 is missing from the "DE" list but present among the songs. Song 1 alone has audio and
    /// chord counts, and the title of song 4 has no letters, so words can find it only by chord or
    /// tag.
    /// </summary>
    public JsonNode? SongCatalog { get; } = JsonNode.Parse(
        """
        {
          "locales": [{ "DE": ["1", "2", "3", "4"] }], "artists": [{ "a": { "name": "Ann" }, "z": { "name": "Zoe" } }],
          "songs": [{
            "1": { "primaryArtist": "z", "title": "'39 Boats", "chords": ["C", "G7"], "chordCount": { "C": 2, "G7": 5 },
              "bpm": 90, "tags": ["Folk", "slow", "Two chords"], "timeSignatures": ["4/4"], "artist": ["z"],
              "audio": { "streams": [{ "speed": 1, "type": "BandFull", "url": "u" }] } },
            "2": { "primaryArtist": "a", "title": "Harbour lights", "chords": ["C", "Am", "F"], "tags": ["Folk"],
              "timeSignatures": ["4/4"] },
            "3": { "primaryArtist": "a", "title": "Boats at night", "chords": ["Am"],
              "tags": ["new", "Christian & Gospel"], "timeSignatures": ["4/4"] },
            "4": { "primaryArtist": "z", "title": "...", "chords": ["Bb"], "tags": ["Rock"], "timeSignatures": ["4/4"] },
            "9": { "primaryArtist": "a", "title": "Boats of elsewhere", "chords": ["C"], "timeSignatures": ["4/4"] }
          }],
          "categories": [
            { "id": "f", "title": "Around the fire", "tags": ["folk"] },
            { "id": "r", "title": "Rock", "tags": ["rock"] }]
        }
        """);

    public JsonNode? CatalogOverlay => null;

    public JsonNode? SongBlacklist { get; } = JsonNode.Parse("""{ "songs": [] }""");

    public JsonNode? GenreGroups => null;

    public Promise Reload() => Promise.Resolved();

    /// <summary>
    /// Searches need only the catalogue; a test that asks for a song's content fails here.
    /// </summary>
    public Promise<string> ContentForSong(string id) => throw new InvalidOperationException();

    public Promise<JsonNode> LoadPublishInfo(string file) => throw new InvalidOperationException();

    public static MusicContentIndex Index()
    {
        MusicContentIndex index = new();
        index.CreateIndex(new TestSongs());
        return index;
    }

    public static Task<IMusicContentService> Service() =>
        new MusicContentService().Begin(new TestSongs(), new StrummingPatternPool(), "DE");
}
