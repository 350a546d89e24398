namespace Tirro.PlayAlong;

/// <summary>What the scene gives the page, and hears of it.</summary>
internal sealed class TirrookeSceneData
{
    public required LoadingScreen LoadingScreen { get; init; }

    /// <summary>Stands on the loading screen.</summary>
    public required PlayListSongInfo SongInfo { get; init; }

    /// <summary>With the id of the song, each time that it begins to play.</summary>
    public SceneEvent<string> OnPlay { get; } = new();

    /// <summary>With the id of the song whose chords are counted from now on.</summary>
    public SceneEvent<string> OnResetChordData { get; } = new();

    /// <summary>With the address of a song that the learner has played.</summary>
    public SceneEvent<string> OnCompleteSong { get; } = new();

    /// <summary>With the present address, before the page is left.</summary>
    public SceneEvent<string> OnDismissEndScreen { get; } = new();

    public SceneEvent OnTuneSelected { get; } = new();
}

internal abstract class TirrookeViewLink : ReactiveLink<TirrookeViewModel, TirrookeSceneData>;
