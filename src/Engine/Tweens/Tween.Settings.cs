namespace Engine;

/// <summary>Settings, to be chained where the tween is made.</summary>
public abstract partial class Tween
{
    private bool _isKeptAfterEnd;
    private Action? _started;
    private Action? _stepped;
    private Action? _completed;
    private Action? _killed;
    private Action? _rewound;

    private protected Func<float, float> Easing { get; private set; } = static time => Engine.Ease.Default.Evaluate(time);

    public Tween Ease(Ease ease) => Ease(time => ease.Evaluate(time));

    public Tween Ease(Curve curve) => Ease(curve.Evaluate);

    public Tween Ease(Func<float, float> pace)
    {
        Easing = pace;
        return this;
    }

    public Tween After(float seconds)
    {
        StartDelay = seconds;
        _position = -seconds;
        return this;
    }

    /// <summary>Below 0: without end.</summary>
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

    /// <summary>Runs on real time, also while the scaled time stands still.</summary>
    public Tween Unscaled()
    {
        IsUnscaled = true;
        return this;
    }

    /// <summary>Stays usable after its end.</summary>
    public Tween KeepAfterEnd()
    {
        _isKeptAfterEnd = true;
        return this;
    }

    public Tween Paused()
    {
        Pause();
        return this;
    }

    /// <summary>Once, as it begins to play, after its delay.</summary>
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

    /// <summary>When it ends without having completed.</summary>
    public Tween Killed(Action? call)
    {
        _killed = call;
        return this;
    }

    /// <summary>When it is back at its start.</summary>
    public Tween Rewound(Action? call)
    {
        _rewound = call;
        return this;
    }
}
