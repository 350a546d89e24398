using Modules.Audio;

namespace Tirro.UI;

/// <summary>The texts and the look of the popup at the end of an activity.</summary>
public sealed record EndScreenConfig
{
    public string Title { get; init; } = "Well done!";

    /// <summary>What the learner has done.</summary>
    public string Description { get; init; } = "";

    public string ExitButtonText { get; init; } = "Continue";

    public string ResumeButtonText { get; init; } = "Play it again";

    /// <summary>Whether to show only the buttons.</summary>
    public bool HideContent { get; init; }

    /// <summary>Whether to celebrate with confetti.</summary>
    public bool IsPraise { get; init; } = true;

    /// <summary>The icon of the activity.</summary>
    public string Icon { get; init; } = "star-filled";

    /// <summary>The seconds before the popup, so that the last chord can fade.</summary>
    public float Delay { get; init; }
}

/// <summary>The popup at the end of an exercise, a jam or a video.</summary>
internal static class EndScreenPopup
{
    public const string ResumeAnswer = "resume";

    /// <summary>Builds the popup. With <paramref name="canResume"/> it has a button to do the activity again.</summary>
    public static SceneObject Setup(EndScreenConfig config, Dismissible dismissible, bool canResume)
    {
        string[] answers = canResume ? [config.ExitButtonText, config.ResumeButtonText] : [config.ExitButtonText];
        SceneObject[] content = config.HideContent ? []
            :
            [
                BuildTitle(config.Title),
                config.IsPraise ? BuildAchievement(config.Description) : BuildText(config.Description),
            ];
        var popup = PopupFrame.Build("End of activity", PopupFrame.Medal(config.Icon, "streak gradient"),
            [
                .. content,
                PopupFrame.AnswerButtons(
                    answers, chosen => dismissible.Dismiss(chosen == 0 ? "exit" : ResumeAnswer), "replay"),
            ]).With(dismissible);
        return !config.IsPraise ? popup : popup
            .With(new RunAtStart(static () => SoundManager.Instance?.PlaySound("ShortCompletion")))
            .With(CompletionPopupStars.BuildBesideMedal(),
                ConfettiParticleHandler.BuildAroundCard(new(ConfettiColor.Mixed)));
    }

    private static SceneObject BuildTitle(string title) =>
        new("Title")
        {
            new VerticalGroup { Padding = new(0, 8, 0, 0), ForceExpand = (true, false) },
            new SceneObject("Words") { Parts.Label(title, "Heading 1", align: HorizontalAlignment.Center) },
        };

    private static SceneObject BuildText(string text) =>
        new("Text") { Parts.Label(text, "Body 1", align: HorizontalAlignment.Center) };

    private static SceneObject BuildAchievement(string description) =>
        new("Achievement", active: description.Length > 0)
        {
            new LayoutElement { Min = new(-1, 56) },
            new RoundedImage { Radius = 16, Colour = Theme.Colour("surface-success") },
            new HorizontalGroup { Padding = new(16, 12), Spacing = 12, Alignment = new(0.5f, 0.5f) },
            new SceneObject("Done")
            {
                new LayoutElement { Min = new(28), Preferred = new(28) },
                new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("icon-success") },
                Parts.Icon("check", Anchored.Middle(18, 18), "white/default"),
            },
            new SceneObject("Text") { Parts.Label(description, "Title 2", "text-success-darker") },
        };
}
