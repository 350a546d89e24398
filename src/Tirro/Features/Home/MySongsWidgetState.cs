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
            : mode == MySongsMode.PlayHistory ? [ModeSwitch, NothingPlayedHint]
            : [ModeSwitch, CreateNoFavouritesHint(new(placeholder))];
    }

    private static JsonNode ModeSwitch => new MySongsSwitchItem { Id = "my_songs_switch" }.ToJson();

    private static JsonNode NothingPlayedHint =>
        new ParagraphItem("No songs yet.", "lightest_blue") { Id = "no_songs" }.ToJson();

    /// <summary>Creates the hint for a learner without favourites. The page may replace its texts.</summary>
    private static JsonNode CreateNoFavouritesHint(MacroItem macro) => new EmptyListItem
    {
        Id = "no_favourites",
        Topic = macro.Topic ?? "You don't have any favourites yet",
        Body = macro.Body ?? "Tap the      on a song to save it\nto your favourites",
        IconVisible = macro.IconVisible ?? true,
        Button = macro.Button ?? "Browse popular songs",
        Link = macro.Link ?? "play/Ukulele+Essential",
    }.ToJson();
}
