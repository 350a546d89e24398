using Tirro.Model;

namespace Tirro.Learning;

/// <summary>The experience that each level of a category needs, beyond that of the levels before it.</summary>
/// <param name="MaxIncrement">The most experience that a level can need.</param>
public sealed record ProgressionScaling(
    ProgressionCategory Category, int MinIncrement, int MaxIncrement, int BaseXpNeededForLevel, int StartLevel)
{
    public int GetRequiredXpForLevel(int level) => level <= StartLevel ? 0
        : (int)Math.Min(BaseXpNeededForLevel + (long)MinIncrement * (level - 1), MaxIncrement);

    /// <summary>Returns the level that is reached with this much experience from another level on, and the remaining
    /// experience.</summary>
    public int ProcessXp(int currentLevel, int xp, out int xpEarnedForThisLevel)
    {
        var level = currentLevel;
        while (xp > 0 && GetRequiredXpForLevel(level) is var required && xp >= required)
        {
            if (required <= 0 && level > StartLevel)
            {
                Log.Error($"Level {level} of {Category} needs no experience, so nobody gets beyond it.");
                break;
            }

            level++;
            xp -= required;
        }

        xpEarnedForThisLevel = xp;
        return level;
    }
}
