namespace Tirro.Shell;

/// One page. The name of its object is what it is known by.
public sealed class OnboardingPageConfig
{
    public OnboardingPageStatus ShowPageFor { get; set; }

    public SceneObject? PageRoot { get; set; }
}
