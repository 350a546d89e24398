using Orvo.Remoting.Storage;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.VideoLessons;

/// <summary>What the video page plays.</summary>
public enum PlayerType
{
    /// <summary>The videos of a song's chords, one for each.</summary>
    Chords,

    /// <summary>A lesson, followed by the next one.</summary>
    Playlist,

    /// <summary>A single video.</summary>
    Vimeo,

    /// <summary>Nothing yet.</summary>
    NotSelected,
}

/// <summary>What the video page shows. With an index of -1 there is no lesson.</summary>
public sealed record TirroVideoViewModelData(
    IReadOnlyList<LessonInfo> Playlist, int CurrentIndex, IReadOnlyList<string> ChordList, PlayerType PlayerType)
{
    public TirroVideoViewModelData() : this([], -1, [], PlayerType.NotSelected) { }

    /// <summary>Tries again to find what the URL names. Null if nothing has failed.</summary>
    public Action? Retry { get; init; }

    public LessonInfo Current => LessonAt(CurrentIndex);

    public LessonInfo Next => LessonAt(CurrentIndex + 1);

    private LessonInfo LessonAt(int index) => Playlist.ElementAtOrDefault(Math.Max(0, index)) ?? new();
}

/// <summary>The assets, settings and events of the video page.</summary>
public sealed class TirrooVideoSceneData
{
    /// <summary>Provides the playlists.</summary>
    public required IAssetProvider AssetProvider { get; init; }

    public ChordInfoProvider ChordInfoProvider { get; init; } = new();

    public bool PlayVideoByDefault { get; init; }

    public bool AllowSubtitleVisibility { get; init; } = true;

    /// <summary>The share of a video after which it counts as done.</summary>
    public float VideoCompletionThreshold { get; init; } = 0.9f;

    /// <summary>The end screen after a lesson of the learning path.</summary>
    public EndScreenConfig EndScreen { get; init; } = new() { ResumeButtonText = "Watch it again", Icon = "video" };

    /// <summary>Raised with the URL of the lesson that is done.</summary>
    public EngineEventWithString OnCompleteVideoContent { get; init; } = new();

    public SceneEvent OnClose { get; init; } = new();
}

/// <summary>Provides the base classes for the two parts of the video page: the view, which finds the videos, and the
/// content, which plays them.</summary>
public abstract class TirroVideoViewLink : ReactiveLink<TirroVideoViewModelData, TirrooVideoSceneData>;
