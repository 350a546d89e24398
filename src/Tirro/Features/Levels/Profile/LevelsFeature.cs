using Tirro.Shell;

namespace Tirro.Rewards;

/// <summary>What the learner has reached: the level, and a diploma for each unit.</summary>
internal static class LevelsFeature
{
    public static Feature Entry { get; } = new()
    {
        NameComponents = static () => ComponentNames.Add<UserSkillLevel>(),
        Pages = [ProfilePageView.Entry, DiplomaPageView.Entry],
    };
}
