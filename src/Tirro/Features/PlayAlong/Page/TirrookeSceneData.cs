using Tirro.Songs;

namespace Tirro.PlayAlong;

/// <summary>The loading screen and the events of the play-along page.</summary>
internal sealed class TirrookeSceneData
{
    public required LoadingScreen LoadingScreen { get; init; }

    /// <summary>Shows on the loading screen which song of a playlist is loading.</summary>
    public required PlayListSongInfo SongInfo { get; init; }

    public required SongPlayStatisticsBehaviour SongPlayStats { get; init; }

    /// <summary>Raised with the song's id each time it starts to play.</summary>
    public SceneEvent<string> OnPlay { get; } = new();

    /// <summary>Raised with the song's id when its chords are counted from zero.</summary>
    public SceneEvent<string> OnResetChordData { get; } = new();

    /// <summary>Raised with the song's URL when it counts as played.</summary>
    public SceneEvent<string> OnCompleteSong { get; } = new();

    /// <summary>Raised with the current URL before the learner leaves the page.</summary>
    public SceneEvent<string> OnDismissEndScreen { get; } = new();

    public SceneEvent OnTuneSelected { get; } = new();
}

/// <summary>Provides the base classes for the two parts of the play-along page: the view, which loads the song, and the
/// content, which shows it.</summary>
internal abstract class TirrookeViewLink : ReactiveLink<TirrookeViewModel, TirrookeSceneData>;
