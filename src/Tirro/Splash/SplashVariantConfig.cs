namespace Tirro.Splash;

/// <summary>The elements of the splash screen in one of its designs, with its texts and its durations in
/// seconds.</summary>
public sealed record SplashVariantConfig
{
    public required Graphic Fader { get; init; }
    public required Group Spinner { get; init; }
    public TextLabel? StatusText { get; init; }
    public required Group SplashScreen { get; init; }
    public float SpinnerDelay { get; init; } = 5;
    public float WaitFadeDuration { get; init; } = 0.5f;
    public float StartFadeDuration { get; init; } = 0.2f;
    public string StatusTextFormat { get; init; } = "Connecting to server ({0})...";
    public string ErrorMessage { get; init; } = "Could not connect.";
}
