namespace Tirro.Shell;

/// <summary>A page of the onboarding, and for whom it is shown. The name of its object identifies it.</summary>
public sealed class OnboardingPageConfig
{
    public OnboardingPageStatus ShowPageFor { get; set; }

    public SceneObject? PageRoot { get; set; }
}
