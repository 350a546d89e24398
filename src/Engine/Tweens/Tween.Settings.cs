namespace Engine;

// Settings and callbacks. Each call returns the tween, so that calls can follow one another.
public abstract partial class Tween
{
    private bool _isKeptAfterEnd;
    private Action? _stepped;
    private Action? _completed;
    private Action? _killed;
    private Action? _rewound;

    private protected Func<float, float> Easing { get; private set; } =
        static time => Engine.Ease.Default.Evaluate(time);

    public Tween Ease(Ease ease) => Ease(time => ease.Evaluate(time));

    public Tween Ease(Curve curve) => Ease(curve.Evaluate);

    public Tween Ease(Func<float, float> easing)
    {
        Easing = easing;
        return this;
    }

    /// <summary>Sets the seconds until the tween begins.</summary>
    public Tween After(float seconds)
    {
        StartDelay = seconds;
        _position = -seconds;
        return this;
    }

    /// <summary>Plays this many loops, or endlessly if below 0.</summary>
    public Tween Repeat(int loops, LoopKind kind = LoopKind.Restart)
    {
        Loops = loops == 0 ? 1 : loops;
        LoopKind = kind;
        return this;
    }

    /// <summary>Sets the owner: see <see cref="Owner"/>.</summary>
    public Tween OwnedBy(object owner)
    {
        Owner = owner;
        return this;
    }

    /// <summary>Sets the object that is changed.</summary>
    public Tween On(object target)
    {
        Target = target;
        return this;
    }

    /// <summary>Uses time that isn't scaled.</summary>
    public Tween Unscaled()
    {
        IsUnscaled = true;
        return this;
    }

    /// <summary>Lets the tween be played again after its end.</summary>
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

    /// <summary>Sets the callback for every change of the value.</summary>
    public Tween Stepped(Action? call)
    {
        _stepped = call;
        return this;
    }

    /// <summary>Sets the callback for a tween that has reached its end.</summary>
    public Tween Completed(Action? call)
    {
        _completed = call;
        return this;
    }

    /// <summary>Sets the callback for a tween that ends without being completed.</summary>
    public Tween Killed(Action? call)
    {
        _killed = call;
        return this;
    }

    /// <summary>Sets the callback for a tween that is back at its start.</summary>
    public Tween Rewound(Action? call)
    {
        _rewound = call;
        return this;
    }
}
