using Tirro.UI;

namespace Tirro.Splash;

/// <summary>Asks whether progress from another computer belongs to the learner.</summary>
internal static class SameLearnerQuestion
{
    /// <param name="name">The name of the learner on the other computer, or null if unknown.</param>
    /// <returns>Whether it is the same learner.</returns>
    public static Task<bool> Ask(SplashVariantConfig splash, string? name)
    {
        TaskCompletionSource<bool> answer = new();
        SceneObject? question = null;
        var explanation = Parts.Text(
            $"{(name is { Length: < 50 } ? name : "Somebody")} was here last, on another computer. " +
            "If that was you, or your account is here, too, go on. Nothing is lost either way.",
            "Body 1", SplashScene.At(206, 764, 356, 104), null, HorizontalAlignment.Center, VerticalAlignment.Middle);
        // The name can contain anything that a learner has typed.
        explanation.Get<TextLabel>()?.WithTags = false;
        question = SplashPanel.Build(
            "Other learner", SplashPanel.BuildBackground(SplashScene.SheetHeight),
            Parts.Text(
                "Was that you?", "Heading 1", SplashScene.At(206, 688, 372, 40), null, HorizontalAlignment.Center,
                VerticalAlignment.Middle),
            explanation,
            // Neither button has a default key.
            Buttons.Secondary("I'm new here", () => Answer(false), SplashScene.At(112, 852, 176, Buttons.CardHeight)),
            Buttons.Primary("Go on", () => Answer(true), SplashScene.At(300, 852, 176, Buttons.CardHeight)));
        splash.StatusText?.Object.Parent?.Add(question);
        return answer.Task;

        void Answer(bool isSame)
        {
            question?.Destroy();
            answer.TrySetResult(isSame);
            Stage.Running.RequestFrame();
        }
    }
}
