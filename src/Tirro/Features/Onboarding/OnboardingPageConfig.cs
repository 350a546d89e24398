namespace Tirro.Onboarding;

/// <summary>A page of the onboarding, and who sees it. The page is identified by the name of its object.</summary>
public sealed class OnboardingPageConfig
{
    public OnboardingPageStatus ShowPageFor { get; set; }

    public SceneObject? PageRoot { get; set; }
}
