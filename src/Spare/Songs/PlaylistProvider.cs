namespace Tirro.Model;

using Orvo.Core;

/// <summary>The learner's playlists by their names in the profile.</summary>
public sealed class PlaylistProvider : CoreModelCursor<IAssocable<string, PlaylistData>>
{
    protected override IMutableObservable<IAssocable<string, PlaylistData>> FromCoreModel(
        IMutableObservable<TirroModel> root) => root.CursorMySongs().CursorPlaylists();
}
