using Modules.Content.Music;
using Tirro.Browser;
using Tirro.Model;

namespace Tirro.Rewards;

/// <summary>Lists the learner's favourites or the recently played songs. A removed favourite stays in the list while it
/// is open, so that the learner can undo it.</summary>
public sealed class MySongsWidgetState
{
    /// <summary>All songs that were favourites since the list was opened, with the time at which they became
    /// one.</summary>
    private readonly Dictionary<string, DateTime> _allFavourites = [];
    private MySongsMode _currentMode = MySongsMode.Undefined;

    /// <summary>Creates the items of the list. It is empty until the catalogue has loaded.</summary>
    public IEnumerable<JsonNode> Items(JsonNode macro, MySongData songs, IMusicContentService? service)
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
            MySongsMode.PlayHistory => songs.RecentlyPlayed.Distinct(),
            _ => throw new ArgumentOutOfRangeException(nameof(songs), _currentMode, "There is no such list of songs."),
        };
        return service is null ? [] : MySongsMacro(macro, service, ids, _currentMode);
    }

    private static IEnumerable<JsonNode> MySongsMacro(
        JsonNode macro, IMusicContentService service, IEnumerable<string> songIds, MySongsMode mode)
    {
        JsonNode[] cards = [.. service.GetSharedSongCards(songIds, anchor: false)];
        return cards.Length > 0 ? [Switch, .. cards]
            : [Switch, mode == MySongsMode.PlayHistory ? NothingPlayed : Invite(macro)];
    }

    private static JsonNode Switch => JsonNode.Object(("type", "my_songs_switch"), ("id", "my_songs_switch"));

    private static JsonNode NothingPlayed => JsonNode.Object(
        ("type", "paragraph"), ("id", "no_songs"), ("content", "No songs yet."), ("color", "lightest_blue"));

    /// <summary>The hint for an empty list, whose texts the page may replace.</summary>
    private static JsonNode Invite(JsonNode macro)
    {
        return JsonNode.Object(
            ("type", "empty_fav"), ("id", "no_favourites"), Or("link", "play/Ukulele+Essential"),
            Or("topic", "You don't have any favourites yet"),
            Or("body", "Tap the      on a song to save it\nto your favourites"), Or("iconVisible", true),
            Or("button", "Browse popular songs"));

        (string, JsonNode) Or(string key, JsonNode otherwise) => (key, macro.Has(key) ? macro[key] : otherwise);
    }
}
