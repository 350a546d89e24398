namespace Tirro.Model;

using Orvo.Core;

/// The learner's playlists by their names in the profile.
public sealed class PlaylistProvider : CoreModelCursor<IAssocable<string, PlaylistData>>
{
    protected override IMutableObservable<IAssocable<string, PlaylistData>> FromCoreModel(
        IMutableObservable<TirroModel> root) => root.CursorMySongs().CursorPlaylists();
}
