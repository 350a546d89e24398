using Orvo.Music.Instrument;
using Orvo.Persistence;
using static Orvo.Persistence.PersistencePolicy;

namespace Tirro.Model;

/// <summary>The tab that the learn page shows.</summary>
public enum LearnPageState
{
    Learn,
    Courses,
}

/// <summary>The learner's tuning, and the tab of the learn page, which depends on it.</summary>
[GenerateCursors]
public sealed record InstrumentDefinitionData
{
    public InstrumentDefinitionData() { }

    /// <summary>Changes the tuning. The learn page starts again at its first tab, since another tuning has other
    /// lessons.</summary>
    public InstrumentDefinitionData(TuningType tuning) => UkuleleTuning = tuning;

    [Persist(UserProfile, "tirro.model/learn_state")]
    public LearnPageState LearnPageState { get; init; }

    [Persist(UserProfile, "tirro.model/ukulele_tuning")]
    public TuningType UkuleleTuning { get; init; }
}
