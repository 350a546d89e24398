using Tirro.Shell;

namespace Tirro.Levels;

/// <summary>The page's model. It is empty, since everything that the page shows is in the learner's model.</summary>
public readonly record struct ProfilePageViewModel;

/// <summary>The events of the profile's tutorial, which explains levels and stars.</summary>
public sealed class ProfilePageSceneData
{
    public SceneEvent OnProfileTutorialStarted { get; init; } = new();

    public SceneEvent OnProfileTutorialCompleted { get; init; } = new();
}

/// <summary>The common base of the view and the content of the profile.</summary>
public abstract class ProfilePageLink : ReactiveLink<ProfilePageViewModel, ProfilePageSceneData>;

/// <summary>The page with the learner's levels, stars and diplomas.</summary>
internal sealed class ProfilePageView : ProfilePageLink.SceneView
{
    public static PageEntry Entry { get; } = new("profile", "My progress", Build)
    {
        MenuIcon = "user", IsPreloaded = true,
    };

    /// <summary>Shows the content from the start, and keeps it, so that the learner finds the page where they left
    /// it.</summary>
    protected override void WakeStep()
    {
        base.WakeStep();
        ShowContent = true;
    }

    private static SceneObject Build() => ViewPage.Build("Profile page", static page => new ProfilePageView
    {
        SceneData = new(),
        ViewContainer = new(page, static () => new ProfilePageViewContent().Object, VisibilityAndActiveStatus.Nothing),
    });
}
