using Orvo.UI;
using Tirro.Shell;

namespace Tirro.Rewards;

using Orvo.Core;

/// <summary>The page keeps nothing of its own: all of it is the learner's.</summary>
public readonly record struct ProfilePageViewModel;

/// <summary>What the scene hears of the page.</summary>
public sealed class ProfilePageSceneData
{
    public SceneEvent OnProfileTutorialStarted { get; init; } = new();

    public SceneEvent OnProfileTutorialCompleted { get; init; } = new();
}

public abstract class ProfilePageLink : ReactiveLink<ProfilePageViewModel, ProfilePageSceneData>;

/// <summary>The learner's own page in the scene.</summary>
internal sealed class ProfilePageView : ProfilePageLink.SceneView
{
    public static PageEntry Entry { get; } = new("profile", "My progress", Build)
    {
        MenuIcon = "user", IsPreloaded = true,
    };

    /// <summary>The content stays: whoever comes back from a diploma goes on where they were.</summary>
    protected override void WakeStep()
    {
        base.WakeStep();
        ShowContent = true;
    }

    private static SceneObject Build() => ViewPage.Of("Profile page", static page => new ProfilePageView
    {
        SceneData = new(),
        ViewContainer = new(page, static () => new ProfilePageViewContent().Object, VisibilityAndActiveStatus.Nothing),
    });
}
