using Orvo.Remoting.Storage;
using Orvo.UI;
using Tirro.Learning;
using Tirro.Model;

namespace Tirro.Practice;

/// <summary>The kind of page that a video stands on.</summary>
public enum PlayerType
{
    Chords,
    Playlist,
    Vimeo,
    NotSelected,
}

/// <summary>What the video page shows. Without a place among the lessons there is none.</summary>
public sealed record TirroVideoViewModelData(
    IReadOnlyList<LessonInfo> Playlist, int CurrentIndex, IReadOnlyList<string> ChordList, PlayerType PlayerType)
{
    public TirroVideoViewModelData() : this([], -1, [], PlayerType.NotSelected) { }

    /// <summary>Asks once more for what could not be found.</summary>
    public Action? Again { get; init; }

    public LessonInfo Current => At(CurrentIndex);

    public LessonInfo Next => At(CurrentIndex + 1);

    private LessonInfo At(int index) => Playlist.ElementAtOrDefault(Math.Max(0, index)) ?? new();
}

/// <summary>What the scene gives the video page, and hears of it.</summary>
public sealed class TirrooVideoSceneData
{
    /// <summary>Has the playlists.</summary>
    public required IAssetProvider AssetProvider { get; init; }

    public ChordInfoProvider ChordInfoProvider { get; init; } = new();

    public bool PlayVideoByDefault { get; init; }

    public bool AllowSubtitleVisibility { get; init; } = true;

    /// <summary>The part of a video that has to be seen for it to count.</summary>
    public float VideoCompletionThreshold { get; init; } = 0.9f;

    /// <summary>After a lesson of the path.</summary>
    public EndScreenConfig EndScreen { get; init; } = new() { ResumeButtonText = "Watch it again", Icon = "video" };

    /// <summary>With the address of the lesson.</summary>
    public EngineEventWithString OnCompleteVideoContent { get; init; } = new();

    public SceneEvent OnClose { get; init; } = new();
}

public abstract class TirroVideoViewLink : ReactiveLink<TirroVideoViewModelData, TirrooVideoSceneData>;
