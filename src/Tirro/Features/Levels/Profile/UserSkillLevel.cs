using Orvo.Remoting.Analytics;

namespace Tirro.Rewards;

/// <summary>How well learners play by their own account.</summary>
public enum SkillLevel
{
    Beginner,
    Intermediate,
    Advanced,
}

/// <summary>Keeps the answer for everything that is reported from now on.</summary>
public sealed class UserSkillLevel : Component
{
    public SceneEvent OnDone { get; } = [];

    /// <summary>From a choice, by its number. There are no others.</summary>
    public void SetSkillLevel(int level)
    {
        if (!Enum.IsDefined((SkillLevel)level))
            return;
        Analytics.SetProperty("user_skill_level", (SkillLevel)level);
        OnDone.Raise();
    }
}
