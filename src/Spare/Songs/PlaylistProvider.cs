namespace Tirro.Model;

/// <summary>Provides the learner's playlists by their names.</summary>
public sealed class PlaylistProvider : CoreModelCursor<IAssocable<string, PlaylistData>>
{
    protected override IMutableObservable<IAssocable<string, PlaylistData>> FromCoreModel(
        IMutableObservable<TirroModel> root) => root.CursorMySongs().CursorPlaylists();
}
