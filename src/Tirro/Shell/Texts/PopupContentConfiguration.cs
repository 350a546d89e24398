namespace Tirro.Shell;

/// <summary>The texts of popups that ask the learner for a permission, or offer a challenge.</summary>
public sealed record PopupContentConfiguration
{
    public string MicrophoneTitle { get; init; } = "Microphone access";

    public string MicrophoneBody { get; init; } =
        "We'll need to hear your ukulele while you tune or play to provide feedback.";

    public IReadOnlyList<string> MicrophoneButtonTexts { get; init; } = ["Continue"];

    /// <summary>The title of a popup that asks for the permission to show notifications.</summary>
    public string PushTitle { get; init; } = "Enable Notifications";

    public string PushBody { get; init; } =
        "Don't miss a thing! Set up notifications for learning reminders & new songs \n\n " +
        "You'll receive push notifications for reminders and when new songs, videos and content are available";

    public IReadOnlyList<string> PushButtonTexts { get; init; } = ["Continue", "Maybe later"];

    /// <summary>The title of a popup that offers a challenge of seven days.</summary>
    public string SevenDayTitle { get; init; } = "Want to learn to play in 7 days?";

    public string SevenDayBody { get; init; } =
        "Join our 7-day challenge and start playing ukulele from Day 1. " +
        "Learn basic chords, strum and hand-picked songs - all in just 7 days!";

    public IReadOnlyList<string> SevenDayButtonTexts { get; init; } = ["I'm in", "Not for me"];

    public static PopupContentConfiguration Load() => TextAsset.Load<PopupContentConfiguration>("popups");
}
