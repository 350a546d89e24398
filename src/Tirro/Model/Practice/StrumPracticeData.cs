using Orvo.Persistence;
using static Orvo.Persistence.PersistencePolicy;

namespace Tirro.Model;

/// <summary>What the strumming page shows above its controls.</summary>
public enum StrumPageState
{
    Video,
    Diagram,
}

/// <summary>The learner's settings of the strumming page.</summary>
[GenerateCursors]
public sealed record StrumPracticeData
{
    [Persist(UserProfile, "tirro.model.strum_practice/strum_page_state")]
    public StrumPageState StrumPageState { get; init; }

    [Persist(UserProfile, "tirro.model.strum_practice/strum_sound_type_list")]
    public List<StrumSoundType> StrumSoundType { get; init; } = [Model.StrumSoundType.ExampleUke];
}
