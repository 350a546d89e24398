using Orvo.Core.Utility;
using Orvo.Persistence;
using static Orvo.Persistence.PersistencePolicy;

namespace Tirro.Model;

/// <summary>The songs that the learner has played, saved, hidden or put into playlists.</summary>
[GenerateCursors]
public sealed record MySongData
{
    /// <summary>The id of the playlist that consists of the favourites. It is only valid in this run.</summary>
    public static readonly string FavoriteListId = UniqueIdentifier.Generate();

    /// <summary>Songs from older profiles, which stored no dates.</summary>
    [Persist(UserProfile, "tirro.model.play_page_data/recently_played")]
    private IEnumerable<string> _recentlyPlayed = [];

    /// <summary>When each favourite song was saved, by the song's id.</summary>
    [Persist(UserProfile, "tirro.model.play_page_data/favourites", typeof(PersistentTrie<string, DateTime>))]
    public IAssocable<string, DateTime> Favourites { get; init; } = new PersistentTrie<string, DateTime>();

    /// <summary>When each song was last played, by the song's id.</summary>
    [Persist(UserProfile, "tirro.model.play_page_data/play_history", typeof(PersistentTrie<string, DateTime>))]
    public IAssocable<string, DateTime> PlayHistory { get; init; } = new PersistentTrie<string, DateTime>();

    [Persist(UserProfile, "tirro.model/playlists", typeof(PersistentTrie<string, PlaylistData>))]
    public IAssocable<string, PlaylistData> Playlists { get; init; } = new PersistentTrie<string, PlaylistData>();

    [Persist(UserProfile, "tirro.model.play_page_data/hidden_songs")]
    public List<string> HiddenSongs { get; init; } = [];

    public MySongsMode MySongsMode { get; init; }

    /// <summary>The ids of the songs that the learner has played. Those without a date come first, then the others from
    /// the latest on.</summary>
    public string[] RecentlyPlayed =>
        [.. _recentlyPlayed, .. PlayHistory.OrderByDescending(static played => played.Value).Select(static p => p.Key)];

    /// <summary>The ids of the favourites, in the order in which they were saved.</summary>
    public IEnumerable<string> FavouriteSongs => Favourites.OrderBy(static song => song.Value)
        .ThenBy(static song => song.Key, StringComparer.Ordinal).Select(static song => song.Key);

    public MySongData PushRecentlyPlayed(string songId) =>
        this with { PlayHistory = PlayHistory.Assoc(songId, PlaylistData.Now) };

    /// <summary>Returns the playlist with this id, which may be that of the favourites. An unknown id gives an empty
    /// playlist, which isn't stored.</summary>
    public PlaylistData GetPlaylistOrFavorites(string? id)
    {
        if (id == FavoriteListId)
            return new("Favourites", PlaylistData.Now, null, FavouriteSongs);
        return Playlists.TryGetValue(id ?? "", out var playlist) ? playlist : PlaylistData.New("Untitled");
    }
}
