using Modules.Content.Music;
using Tirro.Model;
using Tirro.Shell;
using Tirro.Songs;

namespace Tirro.Home;

/// <summary>What a page may say to a learner without favourites.</summary>
[GenerateJson]
internal sealed partial record NoFavouritesTexts(
    string Topic = "You don't have any favourites yet",
    string Body = "Tap the      on a song to save it\nto your favourites",
    [JsonName("iconVisible")] bool IconVisible = true,
    string Button = "Browse popular songs",
    string Link = "play/Ukulele+Essential");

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

    /// <summary>Creates the JSON items of the list. There are none until the catalogue has loaded.</summary>
    public IEnumerable<JsonNode> Items(JsonNode placeholder, MySongData songs, IMusicContentService? service)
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

    private static JsonNode ModeSwitch => new MySongsSwitchItem { Id = "my_songs_switch" }.ToJson();

    private static JsonNode NothingPlayedHint =>
        new ParagraphItem("No songs yet.", "lightest_blue") { Id = "no_songs" }.ToJson();

    /// <summary>Creates the hint for a learner without favourites.</summary>
    private static JsonNode CreateNoFavouritesHint(JsonNode placeholder)
    {
        NoFavouritesTexts texts = new(placeholder);
        return new EmptyListItem(texts.Topic, texts.Body, texts.Button, texts.Link, IconVisible: texts.IconVisible)
        {
            Id = "no_favourites",
        }.ToJson();
    }
}
