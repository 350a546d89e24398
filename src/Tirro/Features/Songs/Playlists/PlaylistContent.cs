using Tirro.Model;

namespace Tirro.Songs;

/// <summary>The learner's playlists, from which one is chosen.</summary>
internal sealed class PlaylistContent(IAssocable<string, PlaylistData> playlists)
{
    /// <summary>The playlists by id, with the last modified first.</summary>
    public IEnumerable<KeyValuePair<string, PlaylistData>> Playlists { get; } =
        playlists.OrderByDescending(static list => list.Value.Modified);

    /// <summary>Playlists that can't be chosen, by id.</summary>
    public IReadOnlyCollection<string> DisablePlaylists { get; init; } = [];

    /// <summary>Songs whose playlists can't be chosen, since they have them already.</summary>
    public IReadOnlyCollection<string> DisableSongs { get; init; } = [];

    public bool ShouldPlaylistBeDisabled(string id, PlaylistData playlist) =>
        DisablePlaylists.Contains(id) || playlist.Songs.Any(DisableSongs.Contains);

    /// <summary>Describes the card of a playlist in JSON.</summary>
    public static JsonNode CreatePlaylistCard(string id, PlaylistData playlist) =>
        new PlaylistItem(playlist.name) { Id = id, Songs = [.. playlist.Songs] }.ToJson();
}
