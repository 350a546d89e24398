namespace Tirro.Model;

/// Numbered like <see cref="ProgressionCategory"/>.
public enum ChallengeCategory
{
    UkuleleLevel,
    Chords,
    Routine,
    Skill,
    Songs,
}
