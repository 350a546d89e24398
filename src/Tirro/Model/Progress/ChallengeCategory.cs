namespace Tirro.Model;

/// <summary>Numbered like <see cref="ProgressionCategory"/>.</summary>
public enum ChallengeCategory
{
    UkuleleLevel,
    Chords,
    Routine,
    Skill,
    Songs,
}
