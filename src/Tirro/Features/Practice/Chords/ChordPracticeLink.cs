using Tirro.Model;

namespace Tirro.Practice;

/// <summary>What a page on which chords are practised tells the scene.</summary>
public sealed class ChordPracticeSceneData
{
    /// <summary>With the address of the page, once the learner has finished.</summary>
    public EngineEventWithString OnChordContentCompleted { get; } = new();

    /// <summary>In its place where nothing was played.</summary>
    public EngineEventWithString OnNothingPlayed { get; } = new();
}

public abstract class ChordPracticeLink : ReactiveLink<ChordPracticeViewModel, ChordPracticeSceneData>;
