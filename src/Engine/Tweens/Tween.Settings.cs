namespace Engine;

/// Settings, to be chained where the tween is made.
public abstract partial class Tween
{
    private bool _kept;
    private Action? _started;
    private Action? _stepped;
    private Action? _completed;
    private Action? _killed;
    private Action? _rewound;

    private protected Func<float, float> Pace { get; private set; } = static time => Engine.Ease.Default.At(time);

    public Tween Ease(Ease ease) => Ease(time => ease.At(time));

    public Tween Ease(Curve curve) => Ease(curve.At);

    public Tween Ease(Func<float, float> pace)
    {
        Pace = pace;
        return this;
    }

    public Tween After(float seconds)
    {
        StartDelay = seconds;
        _position = -seconds;
        return this;
    }

    /// Below 0: without end.
    public Tween Repeat(int loops, LoopKind kind = LoopKind.Restart)
    {
        Loops = loops == 0 ? 1 : loops;
        LoopKind = kind;
        return this;
    }

    public Tween OwnedBy(object owner)
    {
        Owner = owner;
        return this;
    }

    public Tween On(object target)
    {
        Target = target;
        return this;
    }

    /// Runs on real time, also while the scaled time stands still.
    public Tween Unscaled()
    {
        IsUnscaled = true;
        return this;
    }

    /// Stays usable after its end.
    public Tween Keep()
    {
        _kept = true;
        return this;
    }

    public Tween Paused()
    {
        Pause();
        return this;
    }

    /// Once, as it begins to play, after its delay.
    public Tween Started(Action? call)
    {
        _started = call;
        return this;
    }

    public Tween Stepped(Action? call)
    {
        _stepped = call;
        return this;
    }

    public Tween Completed(Action? call)
    {
        _completed = call;
        return this;
    }

    /// When it ends without having completed.
    public Tween Killed(Action? call)
    {
        _killed = call;
        return this;
    }

    /// When it is back at its start.
    public Tween Rewound(Action? call)
    {
        _rewound = call;
        return this;
    }
}
