namespace Engine;

/// <summary>Changes something over time, as in an animation. It plays from the frame in which it was made, unless it is
/// paused or part of a sequence, and ends with exactly one of <see cref="Completed"/> and <see
/// cref="Killed"/>.</summary>
public abstract partial class Tween
{
    private double _position;
    private bool _isFirstStep = true;
    private bool _isBackwards;

    protected Tween(object? target, float seconds)
    {
        Target = target;
        LoopSeconds = seconds;
        Stage.Running.Tweens.Add(this);
    }

    /// <summary>The object that is changed. When it is destroyed, the tween is killed.</summary>
    public object? Target { get; private set; }

    /// <summary>The object that started the tween, which can kill all its tweens at once.</summary>
    public object? Owner { get; private set; }

    public float LoopSeconds { get; private protected set; }

    public float StartDelay { get; private set; }

    public int Loops { get; private set; } = 1;

    public LoopKind LoopKind { get; private set; }

    /// <summary>The length in seconds with all loops, without the delay.</summary>
    public float Duration => Loops < 0 ? float.PositiveInfinity : LoopSeconds * Loops;

    /// <summary>The position in seconds, from 0 to <see cref="Duration"/>. It is below 0 during the delay.</summary>
    public float Position => (float)_position;

    public bool IsPlaying { get; private set; } = true;

    public bool IsComplete { get; private set; }

    /// <summary>Whether the tween was killed, or completed without <see cref="KeepAfterEnd"/>.</summary>
    public bool IsOver { get; private set; }

    /// <summary>The name of the changed property. A new tween of a target's property ends the older one.</summary>
    internal virtual string? PropertyName => null;

    /// <summary>Whether the start values were read, which happens once.</summary>
    internal bool HasBegun { get; private set; }

    internal bool IsUnscaled { get; private set; }

    internal bool IsTargetGone => Target is Component { Exists: false } or SceneObject { Exists: false };

    /// <summary>Reads the start values.</summary>
    private protected virtual void Begin() { }

    /// <summary>Sets the target to this position in the loop. With <paramref name="forced"/>, values are written even
    /// if the position is the same as before.</summary>
    private protected abstract void Apply(float position, int loop, bool forced, bool withCallbacks);

    /// <summary>Called once a frame, unless the tween is part of a sequence.</summary>
    internal void Advance(float step)
    {
        if (_isFirstStep)
            step = 0;
        _isFirstStep = false;
        if (_isBackwards)
        {
            ApplyPosition(Math.Max(0, _position - step), forced: false, withCallbacks: true);
            if (_position > 0)
                return;
            IsPlaying = false;
            _rewound?.Invoke();
        }
        else
        {
            ApplyPosition(Math.Min(Duration, _position + step), forced: false, withCallbacks: true);
            if (_position >= Duration && IsPlaying)
                Finish();
        }
    }

    /// <summary>Called by the sequence that contains the tween.</summary>
    internal void MoveAsPart(float position, bool forced, bool withCallbacks)
    {
        ApplyPosition(position, forced, withCallbacks);
        var complete = position >= Duration;
        if (complete && !IsComplete && withCallbacks)
            _completed?.Invoke();
        IsComplete = complete;
    }

    private void ApplyPosition(double position, bool forced, bool withCallbacks)
    {
        _position = position;
        if (position < 0)
            return;
        if (!HasBegun)
        {
            HasBegun = true;
            Begin();
        }

        var loop = LoopSeconds <= 0 ? 0 : (int)(position / LoopSeconds);
        if (Loops > 0)
            loop = Math.Min(loop, Loops - 1);
        var loopPosition = (float)Math.Min(position - (double)loop * LoopSeconds, LoopSeconds);
        if (LoopKind == LoopKind.BackAndForth && loop % 2 == 1)
            loopPosition = LoopSeconds - loopPosition;
        Apply(loopPosition, loop, forced, withCallbacks);
        _stepped?.Invoke();
    }

    private void Finish()
    {
        IsPlaying = false;
        IsComplete = true;
        IsOver = !_isKeptAfterEnd;
        _completed?.Invoke();
    }
}
