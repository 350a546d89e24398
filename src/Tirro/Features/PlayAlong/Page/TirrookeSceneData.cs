namespace Tirro.PlayAlong;

/// What the scene gives the page, and hears of it.
internal sealed class TirrookeSceneData
{
    public required LoadingScreen LoadingScreen { get; init; }

    /// Stands on the loading screen.
    public required PlayListSongInfo SongInfo { get; init; }

    /// With the id of the song, each time that it begins to play.
    public SceneEvent<string> OnPlay { get; } = new();

    /// With the id of the song whose chords are counted from now on.
    public SceneEvent<string> OnResetChordData { get; } = new();

    /// With the address of a song that the learner has played.
    public SceneEvent<string> OnCompleteSong { get; } = new();

    /// With the present address, before the page is left.
    public SceneEvent<string> OnDismissEndScreen { get; } = new();

    public SceneEvent OnTuneSelected { get; } = new();

    public SceneEvent OnForceRotateScreen { get; } = new();
}

internal abstract class TirrookeViewLink : ReactiveLink<TirrookeViewModel, TirrookeSceneData>;
