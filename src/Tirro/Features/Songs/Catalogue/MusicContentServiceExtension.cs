using System.Collections.Concurrent;
using System.Runtime.CompilerServices;
using Modules.Content.Music;
using Tirro.Model;

namespace Tirro.Songs;

/// <summary>Describes the cards of songs in JSON, for all pages that list songs.</summary>
public static class MusicContentServiceExtension
{
    private const string DefaultGenre = "Misc";

    /// <summary>The cached cards of each catalogue.</summary>
    private static readonly ConditionalWeakTable<ISongCatalog, ConcurrentDictionary<(string, bool), JsonNode?>>
        SharedCards = [];

    /// <summary>Creates the card of a song; null if the song isn't offered.</summary>
    /// <param name="content">The catalogue; if null, the card is a placeholder while that loads.</param>
    /// <param name="key">The id of the song.</param>
    /// <param name="anchor">Stored in the card under the same name.</param>
    public static JsonNode? CreateSongCard(this IMusicContentService? content, string key, bool anchor)
    {
        if (content is null)
            return new SongItem("...", "...", Pending: true) { Id = key + "-pending" }.ToJson();

        if (!content.IsOffered(key))
            return null;
        var song = content.SongForId(key);
        var music = content.MusicAttributesForSong(song);
        return new SongItem
        {
            Id = key,
            Title = song.Title,
            Subtitle = song.Artist,
            Link = "/" + ActivityUrl.GetPlayerUrl(key),
            Chords = music.ChordsByCount().ToJsonObject(),
            Genre = song.Categories.FirstOrDefault(DefaultGenre),
            Tags = song.Tags,
            Tempo = music.Tempo,
            Lexical = string.Concat(song.Title.SkipWhile(static letter => !char.IsLetterOrDigit(letter)))
                .ToUpperInvariant(),
            Anchor = anchor,
        }.ToJson();
    }

    /// <summary>Returns the chords of a song, the most frequent first.</summary>
    public static IEnumerable<KeyValuePair<string, int>> ChordsByCount(this ISongMusicAttributes music) =>
        (music.ChordOccurrences ?? new Dictionary<string, int>()).OrderByDescending(static chord => chord.Value);

    /// <summary>Returns cached cards, since each typed letter creates a new list of many songs. Callers must not change
    /// them.</summary>
    public static IEnumerable<JsonNode> GetSharedSongCards(
        this IMusicContentService content, IEnumerable<string> keys, bool anchor)
    {
        if (content.SongCatalog is not { } catalogue)
            return content.CreateSongCards(keys, anchor);
        var cards = SharedCards.GetOrCreateValue(catalogue);
        return keys.Select(key => cards.GetOrAdd(
                (key, anchor), static (id, service) => service.CreateSongCard(id.Item1, id.Item2), content))
            .OfType<JsonNode>();
    }

    /// <summary>Creates cards, without songs that aren't offered.</summary>
    public static IEnumerable<JsonNode> CreateSongCards(
        this IMusicContentService? content, IEnumerable<string> keys, bool anchor) =>
        keys.Select(key => content.CreateSongCard(key, anchor)).OfType<JsonNode>();
}
