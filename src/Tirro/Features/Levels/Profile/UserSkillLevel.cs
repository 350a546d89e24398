using Orvo.Remoting.Analytics;

namespace Tirro.Rewards;

/// How well learners play by their own account.
public enum SkillLevel
{
    Beginner,
    Intermediate,
    Advanced,
}

/// Keeps the answer for everything that is reported from now on.
public sealed class UserSkillLevel : Component
{
    public SceneEvent OnDone { get; } = [];

    /// From a choice, by its number. There are no others.
    public void SetSkillLevel(int level)
    {
        if (!Enum.IsDefined((SkillLevel)level))
            return;
        Analytics.SetProperty("user_skill_level", (SkillLevel)level);
        OnDone.Raise();
    }
}
