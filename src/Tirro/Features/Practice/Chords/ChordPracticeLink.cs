using Tirro.Model;

namespace Tirro.Practice;

/// What a page on which chords are practised tells the scene.
public sealed class ChordPracticeSceneData
{
    /// With the address of the page, once the learner has finished.
    public EngineEventWithString OnChordContentCompleted { get; } = new();
}

public abstract class ChordPracticeLink : ReactiveLink<ChordPracticeViewModel, ChordPracticeSceneData>;
