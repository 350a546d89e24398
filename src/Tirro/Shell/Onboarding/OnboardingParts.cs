/*
 * Provides a Feature whose NameComponents callback adds the component types of the onboarding to
 * ComponentNames; reading the property registers nothing, only invoking the callback does.
 */
namespace Tirro.Shell;

/// What templates of the onboarding are made of.
internal static class OnboardingParts
{
    public static Feature Feature { get; } = new() { NameComponents = Name };

    private static void Name()
    {
        ComponentNames.Add<OnboardingWithPermissions>();
        ComponentNames.Add<OnboardingPage>();
        ComponentNames.Add<OnboardingStep>();
        ComponentNames.Add<OnboardingAnswer>();
        ComponentNames.Add<OnboardingButton>();
        ComponentNames.Add<TuningQuestion>();
        ComponentNames.Add<UIAlternatives>();
    }
}
