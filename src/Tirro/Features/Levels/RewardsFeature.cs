using Tirro.Shell;

namespace Tirro.Rewards;

/// <summary>Where the learner sees what they have reached, and says how much they want to do.</summary>
internal static class RewardsFeature
{
    public static Feature Entry { get; } = new()
    {
        NameComponents = static () => ComponentNames.Add<UserSkillLevel>(),
        Pages =
        [
            StreakPage.Entry, DailyGoalsPage.Entry, RemindersPage.Entry, DailyChallengePage.Entry, ProfilePage.Entry,
            DiplomaPage.Entry,
        ],
    };
}
