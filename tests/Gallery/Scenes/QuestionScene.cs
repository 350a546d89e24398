/*
 * Builds a question page of the onboarding from components that hold only settings: a step that
 * allows several answers and needs at least one, a page with its texts and progress, and five
 * answers as children of the same object.
 */
using Tirro.Onboarding;

namespace Gallery;

/// <summary>A question of the onboarding with several answers, built from templates.</summary>
public static class QuestionScene
{
    public static SceneObject Build() => new("Question")
    {
        new Canvas(),
        new SceneObject("Focus")
        {
            new OnboardingStep { MultiSelect = true, MinimumSelectionAmount = 1, SetAnalyticsProperty = false },
            new OnboardingPage
            {
                Title = "What brings you to the ukulele?",
                Words = "Pick as many as you like. They come first on your home page.",
                Step = 3, Steps = 6, Back = "Level", Skip = "Skip this question",
            },
            Answer("Play songs that I know", "songs", "blue/500"),
            Answer("Learn chords from the start", "chord-grid", "icon-primary"),
            Answer("Get my strumming to flow", "strumming-hand", "text-success"),
            Answer("Train my ear", "ear", "icon-unit3-4"),
            Answer("Just tune my ukulele", "tuner", "text-upsell-primary"),
        },
    };

    /// <summary>
    /// The text is both the object's name and the words shown, so the answers should have different
    /// texts.
    /// </summary>
    private static SceneObject Answer(string text, string icon, string colour) =>
        new(text) { new OnboardingAnswer { Text = text, Icon = icon, IconColour = colour } };
}
