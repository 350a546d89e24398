using Tirro.Shell;

namespace Tirro.Rewards;

/// <summary>Weeks in a row, and how much the learner wants to do for them.</summary>
internal static class StreakFeature
{
    public static Feature Entry { get; } =
        new() { Pages = StreakPageView.Pages };
}
