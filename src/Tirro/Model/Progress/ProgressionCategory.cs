namespace Tirro.Model;

/// The overall level, and the skills that earn experience.
public enum ProgressionCategory
{
    UkuleleLevel,
    Chords,
    Routine,
    Skill,
    Songs,
}
