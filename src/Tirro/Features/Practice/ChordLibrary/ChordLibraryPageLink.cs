using Orvo.Music.Instrument;
using Orvo.Remoting.Storage;
using Tirro.Model;

namespace Tirro.Practice;

/// <summary>What the chord library shows. Its state is saved with the learner's data.</summary>
public readonly record struct ChordLibraryPageViewModel(
    IStringInstrumentDefinition? InstrumentDefinition, ChordLibraryState LibraryState, string? SelectedChord);

/// <summary>Whether a chord is shown by its diagram or its video.</summary>
public enum ChordLibraryState
{
    Diagram,
    Video,
}

/// <summary>The videos and events of the chord library.</summary>
public sealed record ChordLibraryPageSceneData(string Url)
{
    /// <summary>The videos of chords in standard tuning, with a high or a low G. The D tuning has none.</summary>
    public ChordInfoProvider ChordDatabase { get; init; } = new();

    public ChordInfoProvider ChordDatabaseBaritone { get; init; } = new();

    public bool PlayVideoByDefault { get; init; }

    public bool HasVideos => !ChordDatabase.IsEmpty || !ChordDatabaseBaritone.IsEmpty;

    /// <summary>Raised for each event of a chord's video, such as its start.</summary>
    public SceneEvent<LessonInfo, MediaEvent> OnVideoEventReceived { get; } = new();

    /// <summary>Raised with the chosen chord, or null, each time it changes.</summary>
    public EngineEventWithString OnSelectChord { get; } = new();

    public EngineEventWithString OnFavoriteAdded { get; } = new();

    public EngineEventWithString OnFavoriteRemoved { get; } = new();
}

/// <summary>Provides the base classes for the two parts of the chord library: the view, which introduces the page, and
/// the content, which shows the chords.</summary>
public abstract class ChordLibraryPageLink : ReactiveLink<ChordLibraryPageViewModel, ChordLibraryPageSceneData>;
