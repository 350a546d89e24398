using System.Globalization;

namespace Orvo.UI.Visual;

using Orvo.Core;

/// <summary>Measures the frame rate, and reduces the graphics quality if it is too low.</summary>
public sealed class PerformanceTracker : SingletonPromiseBehaviour<PerformanceTracker>
{
    /// <summary>The frame rate that is assumed until one is measured.</summary>
    private const float AssumedFps = 45;

    private readonly Observable<float> _instantFps = new();
    private readonly Observable<float> _smoothFps = new();
    private readonly Observable<float> _stableFps = new();

    // The duration and the number of all frames. Both decay over time, so that older frames count less.
    private float _weightedSeconds;
    private float _weightedFrames;

    /// <summary>The time in seconds after which a frame counts only half.</summary>
    public float AveragingHalflife { get; init; } = 2;

    /// <summary>How much the smooth frame rate has to change before the stable one follows.</summary>
    public float FPSHysteresis { get; init; } = 5;

    /// <summary>The highest value of the smooth frame rate.</summary>
    public float FPSCap { get; init; } = 60;

    public EngineEventWithString OnStableFpsChanged { get; init; } = [];

    public IReadOnlyList<MaterialShaderAlternatives> MaterialShaderAlternatives { get; init; } = [];

    /// <summary>The frame rate, calculated from the last frame alone.</summary>
    public IObservable<float> InstantFPS => _instantFps;

    /// <summary>The average frame rate, in which older frames count less.</summary>
    public IObservable<float> SmoothFPS => _smoothFps;

    /// <summary>The smooth frame rate, but only updated when it has changed by at least <see
    /// cref="FPSHysteresis"/>.</summary>
    public IObservable<float> StableFPS => _stableFps;

    public void ResetToFullShaderQuality()
    {
        // As after 4 seconds with 50 frames each, so that one slow frame at the start doesn't count much.
        _weightedSeconds = 4;
        _weightedFrames = 200;
        foreach (var alternatives in MaterialShaderAlternatives)
            alternatives.Use(0);
    }

    /// <summary>Reduces the quality by one step at most. Only a reset raises it again.</summary>
    public void UpdateQuality(float fps)
    {
        foreach (var alternatives in MaterialShaderAlternatives)
            alternatives.StepDown(fps);
    }

    protected override void OnAwake()
    {
        _stableFps.Value = _smoothFps.Value = _instantFps.Value = AssumedFps;
        ResetToFullShaderQuality();
        _stableFps.Subscribe(UpdateQuality, ObservableSubscription.Hot);
    }

    protected override void UpdateStep()
    {
        var clock = Stage.Running.Clock;
        var seconds = clock.UnscaledDelta;
        if (seconds <= 0 || clock.IsAfterPause || clock.IsAfterSleep)
            return;
        _instantFps.Value = 1 / seconds;
        _weightedFrames++;
        _weightedSeconds += seconds;
        var smooth = _smoothFps.Value = Math.Min(FPSCap, _weightedFrames / _weightedSeconds);
        if (Math.Abs(smooth - _stableFps.Value) >= FPSHysteresis)
        {
            _stableFps.Value = smooth;
            OnStableFpsChanged.Raise(string.Create(CultureInfo.CurrentCulture, $"FPS: {smooth:F1}"));
        }

        var decay = MathF.Pow(2, -seconds / AveragingHalflife);
        _weightedFrames *= decay;
        _weightedSeconds *= decay;
    }
}
