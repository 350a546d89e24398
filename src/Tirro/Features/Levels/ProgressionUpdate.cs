using Tirro.Model;

namespace Tirro.Levels;

/// <summary>Gained XP, with the category's state before and after.</summary>
public sealed record ProgressionUpdate(ProgressionCategory Category, LevelState Before, LevelState After)
{
    public bool IsLevelUp => After.Level > Before.Level;
}

/// <summary>The level of a category, and the XP towards the next one.</summary>
/// <param name="Xp">All XP that were earned in the category.</param>
/// <param name="XpGainedForLevel">The XP towards the next level.</param>
/// <param name="XpNeededForLevel">The XP that the next level needs.</param>
public sealed record LevelState(int Level, int Xp, int XpGainedForLevel, int XpNeededForLevel)
{
    public static LevelState Of(ProgressionScaling scaling, int xp)
    {
        var level = scaling.ProcessXp(1, xp, out var gained);
        return new(level, xp, gained, scaling.GetRequiredXpForLevel(level));
    }
}
