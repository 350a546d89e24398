namespace Tirro.Model;

/// <summary>The skill that a daily challenge trains. It is cast to <see cref="ProgressionCategory"/>, so the members
/// keep the same order.</summary>
public enum ChallengeCategory
{
    UkuleleLevel,
    Chords,
    Routine,
    Skill,
    Songs,
}
