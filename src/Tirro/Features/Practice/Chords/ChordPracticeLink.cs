using Tirro.Model;

namespace Tirro.Practice;

/// <summary>The events of a page on which chords are practised.</summary>
public sealed class ChordPracticeSceneData
{
    /// <summary>Raised with the page's URL when the learner has finished.</summary>
    public EngineEventWithString OnChordContentCompleted { get; } = new();

    /// <summary>Raised with the page's URL when the exercise ended and no chord was played.</summary>
    public EngineEventWithString OnNothingPlayed { get; } = new();
}

/// <summary>Provides the base classes for the two parts of a page on which chords are practised: the view, which finds
/// the chords, and the content, which runs the exercise.</summary>
public abstract class ChordPracticeLink : ReactiveLink<ChordPracticeViewModel, ChordPracticeSceneData>;
