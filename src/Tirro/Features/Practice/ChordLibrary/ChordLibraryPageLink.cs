using Orvo.Music.Instrument;
using Orvo.UI;

namespace Tirro.Practice;

/// What the chord library shows. Its state is the learner's, and outlives the page.
public readonly record struct ChordLibraryPageViewModel(
    IStringInstrumentDefinition? InstrumentDefinition, string? SelectedChord);

/// What the scene gives the page, and hears of it.
public sealed record ChordLibraryPageSceneData(string Url)
{
    /// At every change, also to none.
    public EngineEventWithString OnSelectChord { get; } = new();

    public EngineEventWithString OnFavoriteAdded { get; } = new();

    public EngineEventWithString OnFavoriteRemoved { get; } = new();
}

public abstract class ChordLibraryPageLink : ReactiveLink<ChordLibraryPageViewModel, ChordLibraryPageSceneData>;
