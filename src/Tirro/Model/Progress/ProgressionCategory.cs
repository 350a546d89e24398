namespace Tirro.Model;

/// <summary>The overall level, and the skills that earn experience.</summary>
public enum ProgressionCategory
{
    UkuleleLevel,
    Chords,
    Routine,
    Skill,
    Songs,
}
