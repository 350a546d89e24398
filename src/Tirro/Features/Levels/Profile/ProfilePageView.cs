using Orvo.UI;
using Tirro.Shell;

namespace Tirro.Rewards;

using Orvo.Core;

/// <summary>Empty: all that the page shows is in the learner's model.</summary>
public readonly record struct ProfilePageViewModel;

public sealed class ProfilePageSceneData
{
    public SceneEvent OnProfileTutorialStarted { get; init; } = new();

    public SceneEvent OnProfileTutorialCompleted { get; init; } = new();
}

/// <summary>The common base of the page's view and of its content.</summary>
public abstract class ProfilePageLink : ReactiveLink<ProfilePageViewModel, ProfilePageSceneData>;

internal sealed class ProfilePageView : ProfilePageLink.SceneView
{
    public static PageEntry Entry { get; } = new("profile", "My progress", Build)
    {
        MenuIcon = "user", IsPreloaded = true,
    };

    /// <summary>Shows the content from the start, and keeps it, so that the page is where it was after a
    /// diploma.</summary>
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
