/*
 * Gathers what the levels feature offers: a registered component name and the entries of its two
 * pages.
 */
using Tirro.Shell;

namespace Tirro.Levels;

/// <summary>The profile and the diplomas.</summary>
internal static class LevelsFeature
{
    public static Feature Entry { get; } = new()
    {
        RegisterComponents = static () => ComponentNames.Add<UserSkillLevel>(),
        Pages = [ProfilePageView.Entry, DiplomaPageView.Entry],
    };
}
