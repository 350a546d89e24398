using Orvo.Music.Instrument;
using Orvo.Remoting.Storage;
using Tirro.Model;

namespace Tirro.Practice;

/// What the chord library shows. Its state is the learner's, and outlives the page.
public readonly record struct ChordLibraryPageViewModel(
    IStringInstrumentDefinition? InstrumentDefinition, ChordLibraryState LibraryState, string? SelectedChord);

public enum ChordLibraryState
{
    Diagram,
    Video,
}

/// What the scene gives the page, and hears of it.
public sealed record ChordLibraryPageSceneData(string Url)
{
    /// The videos of the standard tuning, and those of the baritone. Other tunings have none.
    public ChordInfoProvider ChordDatabase { get; init; } = new();
    public ChordInfoProvider ChordDatabaseBaritone { get; init; } = new();

    public bool PlayVideoByDefault { get; init; }

    public bool HasVideos => !ChordDatabase.IsEmpty || !ChordDatabaseBaritone.IsEmpty;

    /// With the chord, and what the player had to say about its video.
    public SceneEvent<LessonInfo, MediaEvent> OnVideoEventReceived { get; } = new();

    /// At every change, also to none.
    public EngineEventWithString OnSelectChord { get; } = new();

    public EngineEventWithString OnFavoriteAdded { get; } = new();

    public EngineEventWithString OnFavoriteRemoved { get; } = new();
}

public abstract class ChordLibraryPageLink : ReactiveLink<ChordLibraryPageViewModel, ChordLibraryPageSceneData>;
