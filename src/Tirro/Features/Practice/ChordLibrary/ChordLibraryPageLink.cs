using Orvo.Music.Instrument;
using Orvo.Remoting.Storage;
using Tirro.Model;

namespace Tirro.Practice;

/// <summary>What the chord library shows. Its state is the learner's, and outlives the page.</summary>
public readonly record struct ChordLibraryPageViewModel(
    IStringInstrumentDefinition? InstrumentDefinition, ChordLibraryState LibraryState, string? SelectedChord);

public enum ChordLibraryState
{
    Diagram,
    Video,
}

/// <summary>What the scene gives the page, and hears of it.</summary>
public sealed record ChordLibraryPageSceneData(string Url)
{
    /// <summary>The videos of the standard tuning, and those of the baritone. Other tunings have none.</summary>
    public ChordInfoProvider ChordDatabase { get; init; } = new();
    public ChordInfoProvider ChordDatabaseBaritone { get; init; } = new();

    public bool PlayVideoByDefault { get; init; }

    public bool HasVideos => !ChordDatabase.IsEmpty || !ChordDatabaseBaritone.IsEmpty;

    /// <summary>With the chord, and what the player had to say about its video.</summary>
    public SceneEvent<LessonInfo, MediaEvent> OnVideoEventReceived { get; } = new();

    /// <summary>At every change, also to none.</summary>
    public EngineEventWithString OnSelectChord { get; } = new();

    public EngineEventWithString OnFavoriteAdded { get; } = new();

    public EngineEventWithString OnFavoriteRemoved { get; } = new();
}

public abstract class ChordLibraryPageLink : ReactiveLink<ChordLibraryPageViewModel, ChordLibraryPageSceneData>;
