using Tirro.Model;

namespace Tirro.Levels;

/// <summary>How much XP each level of a category needs, counted from the level before.</summary>
/// <param name="MinIncrement">How much more each level needs than the one before.</param>
/// <param name="MaxIncrement">The maximum XP that a level can need.</param>
/// <param name="StartLevel">The initial level. It needs no XP, so any gain leads to the next.</param>
public sealed record ProgressionScaling(
    ProgressionCategory Category, int MinIncrement, int MaxIncrement, int BaseXpNeededForLevel, int StartLevel)
{
    /// <summary>Returns the XP that the learner needs on this level to reach the next.</summary>
    public int GetRequiredXpForLevel(int level) => level <= StartLevel ? 0
        : (int)Math.Min(BaseXpNeededForLevel + (long)MinIncrement * (level - 1), MaxIncrement);

    /// <summary>Returns the level that is reached from <paramref name="currentLevel"/> with this much XP, and the XP
    /// that remain towards the next.</summary>
    public int ProcessXp(int currentLevel, int xp, out int xpEarnedForThisLevel)
    {
        var level = currentLevel;
        while (xp > 0 && GetRequiredXpForLevel(level) is var required && xp >= required)
        {
            if (required <= 0 && level > StartLevel)
            {
                Log.Error($"Level {level} of {Category} needs no XP, so nobody gets beyond it.");
                break;
            }

            level++;
            xp -= required;
        }

        xpEarnedForThisLevel = xp;
        return level;
    }
}
