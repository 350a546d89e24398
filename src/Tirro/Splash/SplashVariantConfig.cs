namespace Tirro.Splash;

/// <summary>The elements of the splash screen in one of its designs, with its texts and its durations in
/// seconds.</summary>
public sealed record SplashVariantConfig
{
    public required Graphic Fader { get; init; }
    public required Group Spinner { get; init; }
    public TextLabel? StatusText { get; init; }
    public required Group SplashScreen { get; init; }

    /// <summary>The time until the spinner and the status text appear.</summary>
    public float SpinnerDelay { get; init; } = 5;
    public float WaitFadeDuration { get; init; } = 0.5f;
    public float StartFadeDuration { get; init; } = 0.2f;

    /// <summary>The text below the spinner. "{0}" is replaced by the number of completed and of all tasks, as
    /// "3/8".</summary>
    public string StatusTextFormat { get; init; } = "Connecting to server ({0})...";
    public string ErrorMessage { get; init; } = "Could not connect.";
}
