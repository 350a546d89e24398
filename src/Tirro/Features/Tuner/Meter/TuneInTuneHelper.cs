using Modules.Audio.Tuner;

namespace Tirro.Tuner;

/// <summary>Shows a ring that fills while a string stays in tune, and a check mark once the string is done.</summary>
public sealed class TuneInTuneHelper : Behaviour
{
    /// <summary>How long the ring stays after a tone that was near its target.</summary>
    private const float RingSeconds = 3;

    /// <summary>How fast the ring fills. After 1 / RingRate seconds a third of the way is left.</summary>
    private const float RingRate = 5;
    private const float PunchSeconds = 0.5f;
    private const float LabelSeconds = 1.5f;

    private Vector2 _checkMarkOrigin;
    private Vector2 _checkMarkScale;
    private double _ringEndTime = double.MinValue;
    private Routine? _animationRoutine;
    private Tween? _mover;
    private Tween? _scaler;
    private Tween? _punch;

    public required SceneObject NoteText { get; init; }
    public required SceneObject IntuneText { get; init; }
    public required SceneObject SmallCheck { get; init; }
    public required SceneObject BigCheck { get; init; }
    public required Ring Ring { get; init; }
    public required SceneObject RingBackground { get; init; }
    public required NativeTunerLogic Tuner { get; init; }

    public bool AnimationRunning { get; private set; }

    public void OnTuningStateChanged(bool inTune)
    {
        if (inTune && _animationRoutine is null)
            _animationRoutine = StartRoutine(TuneAnimation());
    }

    /// <summary>Shows a large check mark, which then shrinks, and the text "In tune" for a moment.</summary>
    public IEnumerator<Wait> TuneAnimation()
    {
        _ringEndTime = 0;
        NoteText.Active = RingBackground.Active = false;
        AnimationRunning = true;
        Ring.Amount = 0;
        BigCheck.Rect.Position = _checkMarkOrigin;
        BigCheck.Active = true;
        _punch = BigCheck.Rect.PunchScale(new(0.5f), PunchSeconds);
        yield return Wait.Seconds(PunchSeconds);
        _mover = BigCheck.Rect.TweenPosition(SmallCheck.Rect.Position, 2 * PunchSeconds);
        _scaler = BigCheck.Rect.TweenScale(0.333f, 2 * PunchSeconds);
        yield return Wait.Seconds(2 * PunchSeconds);
        SmallCheck.Active = IntuneText.Active = true;
        BigCheck.Active = false;
        yield return Wait.Seconds(LabelSeconds);
        EndAnimation();
    }

    /// <summary>Ends the animation, also before its time.</summary>
    public void EndAnimation()
    {
        if (_animationRoutine is null)
            return;
        var routine = _animationRoutine;
        _animationRoutine = null;
        ClearAnimation();
        routine.Stop();
    }

    /// <summary>Hides all parts of the animation, and shows the note again.</summary>
    public void ClearAnimation()
    {
        NoteText.Active = true;
        AnimationRunning = false;
        foreach (var tween in new[] { _mover, _scaler, _punch })
            tween?.Kill();
        BigCheck.Rect.Position = _checkMarkOrigin;
        BigCheck.Rect.Scale = _checkMarkScale;
        BigCheck.Active = SmallCheck.Active = IntuneText.Active = false;
    }

    protected override void WakeStep()
    {
        Tuner.OnTuningStateChanged.AddListener(OnTuningStateChanged);
        _checkMarkOrigin = BigCheck.Rect.Position;
        _checkMarkScale = BigCheck.Rect.Scale;
        BigCheck.Active = SmallCheck.Active = IntuneText.Active = RingBackground.Active = false;
    }

    protected override void UpdateStep()
    {
        // Updated in each frame, since a steady tone raises no events.
        if (Tuner.HasSignal && !AnimationRunning)
            UpdateRing();
        var now = Stage.Running.Clock.Time;
        RingBackground.Active = now < _ringEndTime;
        if (now > _ringEndTime && Ring.Amount > 0)
            Ring.Amount = 0;
    }

    protected override void DestroyStep() => Tuner.OnTuningStateChanged.RemoveListener(OnTuningStateChanged);

    private void UpdateRing()
    {
        Ring.Amount += (Tuner.InTuneValue - Ring.Amount) * Math.Clamp(RingRate * Stage.Running.Clock.Delta, 0, 1);
        if (Tuner.InTuneValue > 0)
            _ringEndTime = Stage.Running.Clock.Time + RingSeconds;
    }
}
