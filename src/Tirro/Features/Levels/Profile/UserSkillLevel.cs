using Orvo.Remoting.Analytics;

namespace Tirro.Rewards;

/// <summary>How well a learner can play, by their own answer.</summary>
public enum SkillLevel
{
    Beginner,
    Intermediate,
    Advanced,
}

/// <summary>Stores the answer for analytics.</summary>
public sealed class UserSkillLevel : Component
{
    public SceneEvent OnDone { get; } = [];

    /// <summary>Sets the level by its number. Other numbers are ignored.</summary>
    public void SetSkillLevel(int level)
    {
        if (!Enum.IsDefined((SkillLevel)level))
            return;
        Analytics.SetProperty("user_skill_level", (SkillLevel)level);
        OnDone.Raise();
    }
}
