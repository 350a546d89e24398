namespace Tirro.Shell;

/// <summary>One page. The name of its object is what it is known by.</summary>
public sealed class OnboardingPageConfig
{
    public OnboardingPageStatus ShowPageFor { get; set; }

    public SceneObject? PageRoot { get; set; }
}
