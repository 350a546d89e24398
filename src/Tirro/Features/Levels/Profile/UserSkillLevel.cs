using Orvo.Remoting.Analytics;

namespace Tirro.Levels;

/// <summary>How well learners say that they play.</summary>
public enum SkillLevel
{
    Beginner,
    Intermediate,
    Advanced,
}

/// <summary>Receives the learner's answer about their skill, and adds it to all later analytics events.</summary>
public sealed class UserSkillLevel : Component
{
    public SceneEvent OnDone { get; } = [];

    /// <summary>Sets the level by the index of the answer. An unknown index is ignored.</summary>
    public void SetSkillLevel(int level)
    {
        if (!Enum.IsDefined((SkillLevel)level))
            return;
        Analytics.SetProperty("user_skill_level", (SkillLevel)level);
        OnDone.Raise();
    }
}
