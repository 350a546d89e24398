namespace Orvo.UI;

/// <summary>Makes an object pulse while it is enabled. Several animators can pulse in sync.</summary>
public sealed class ActivityPulseAnimator : Behaviour
{
    private bool _isSynced;
    private float _cycleSeconds;
    private Vector2 _initialScale;

    public float PulseCycleInSeconds { get; init; } = 1;

    /// <summary>The smallest scale of the object.</summary>
    public float AmplitudeMin { get; init; } = 1;

    /// <summary>The largest scale of the object.</summary>
    public float AmplitudeMax { get; init; } = 1;

    /// <summary>The object that pulses, by default the animator's own.</summary>
    public SceneObject? Target { get; init; }

    /// <summary>Animators that follow this one.</summary>
    public IReadOnlyList<ActivityPulseAnimator> SyncAnimations { get; init; } = [];

    private RectNode ScaledRect => (Target ?? Object).Rect;

    /// <summary>Sets the scale, and lets another animator control it from now on.</summary>
    public void SyncState(float amplitude)
    {
        _isSynced = true;
        ScaledRect.Scale = new(amplitude);
    }

    protected override void EnableStep() => _initialScale = ScaledRect.Scale;

    protected override void DisableStep() => ScaledRect.Scale = _initialScale;

    protected override void UpdateStep()
    {
        if (_isSynced)
            return;
        _cycleSeconds = (_cycleSeconds + Stage.Running.Clock.Delta) % PulseCycleInSeconds;
        // Half a sine wave, so that each cycle begins and ends at the minimum.
        var pulse = MathF.Sin(MathF.PI * _cycleSeconds / PulseCycleInSeconds);
        var amplitude = float.Lerp(AmplitudeMin, AmplitudeMax, pulse);
        ScaledRect.Scale = new(amplitude);
        foreach (var follower in SyncAnimations)
            follower.SyncState(amplitude);
    }
}
