/*
 * Declares what the onboarding adds to the shell: a callback that registers its component types by
 * name, and a factory for an object that holds the funnel experiment. Both are delegates, so
 * creating the entry runs neither.
 */
using Tirro.Shell;

namespace Tirro.Onboarding;

/// <summary>The onboarding of new learners. Its pages are XML templates that contain these components.</summary>
internal static class OnboardingFeature
{
    public static Feature Entry { get; } = new()
    {
        RegisterComponents = static () =>
        {
            ComponentNames.Add<OnboardingWithPermissions>();
            ComponentNames.Add<OnboardingPage>();
            ComponentNames.Add<OnboardingStep>();
            ComponentNames.Add<OnboardingAnswer>();
            ComponentNames.Add<OnboardingButton>();
            ComponentNames.Add<TuningQuestion>();
            ComponentNames.Add<UIAlternatives>();
        },
        PersistentObjects = [static () => new("Funnel") { new Funnel5Experiment() }],
    };
}
