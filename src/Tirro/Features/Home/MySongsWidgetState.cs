using Modules.Content.Music;
using Tirro.Model;
using Tirro.Shell;
using Tirro.Songs;

namespace Tirro.Home;

/// <summary>Lists the learner's favourites or the recently played songs. A removed favourite stays in the list while it
/// is open, so that the learner can undo it.</summary>
public sealed class MySongsWidgetState
{
    /// <summary>All songs that were favourites at any time since the list was opened, and when they became
    /// one.</summary>
    private readonly Dictionary<string, DateTime> _allFavourites = [];
    private MySongsMode _currentMode = MySongsMode.Undefined;

    /// <summary>Whether the list still shows songs that aren't favourites any more.</summary>
    public bool HasRemovedSongs(MySongData songs) =>
        _allFavourites.Keys.Any(song => !songs.Favourites.ContainsKey(song));

    /// <summary>Replaces the placeholder for the list by its songs. There are none until the catalogue has
    /// loaded.</summary>
    public JsonNode Process(MySongData songs, JsonNode page, IMusicContentService? service) =>
        JsonMacroExpand.PerformContentMacroExpansion(page, new Dictionary<string, JsonMacroExpand.Macro>
        {
            ["my_songs"] = item => CreateItems(item, songs, service),
        });

    private IEnumerable<JsonNode> CreateItems(JsonNode placeholder, MySongData songs, IMusicContentService? service)
    {
        if (songs.MySongsMode != _currentMode)
            _allFavourites.Clear();
        _currentMode = songs.MySongsMode;
        foreach (var (song, since) in songs.Favourites)
            _allFavourites[song] = since;
        var ids = _currentMode switch
        {
            MySongsMode.Favourites =>
                _allFavourites.OrderByDescending(static favourite => favourite.Value).Select(static song => song.Key),
            MySongsMode.PlayHistory => songs.RecentlyPlayed.Except(songs.HiddenSongs),
            _ => throw new ArgumentOutOfRangeException(nameof(songs), _currentMode, "There is no such list of songs."),
        };
        return service is null ? [] : MySongsMacro(placeholder, service, ids, _currentMode);
    }

    private static IEnumerable<JsonNode> MySongsMacro(
        JsonNode placeholder, IMusicContentService service, IEnumerable<string> songIds, MySongsMode mode)
    {
        JsonNode[] cards = [.. service.GetSharedSongCards(songIds, anchor: false)];
        return cards.Length > 0 ? [ModeSwitch, .. cards]
            : [ModeSwitch, mode == MySongsMode.PlayHistory ? NothingPlayedHint : CreateNoFavouritesHint(placeholder)];
    }

    private static JsonNode ModeSwitch => JsonNode.Object(("type", "my_songs_switch"), ("id", "my_songs_switch"));

    private static JsonNode NothingPlayedHint => JsonNode.Object(
        ("type", "paragraph"), ("id", "no_songs"), ("content", "No songs yet."), ("color", "lightest_blue"));

    /// <summary>Creates the hint for a learner without favourites. The page's JSON may replace its texts.</summary>
    private static JsonNode CreateNoFavouritesHint(JsonNode placeholder)
    {
        return JsonNode.Object(
            ("type", "empty_fav"), ("id", "no_favourites"), ReadOr("link", "play/Ukulele+Essential"),
            ReadOr("topic", "You don't have any favourites yet"),
            ReadOr("body", "Tap the      on a song to save it\nto your favourites"), ReadOr("iconVisible", true),
            ReadOr("button", "Browse popular songs"));

        (string, JsonNode) ReadOr(string key, JsonNode otherwise) =>
            (key, placeholder.Has(key) ? placeholder[key] : otherwise);
    }
}
