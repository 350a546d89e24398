namespace Engine;

/// <summary>A part of a scene object, which gives it a look or a behaviour. The engine calls its steps, which
/// subclasses override, in this order: wake (once, when the object first becomes active, also for a disabled
/// component), enable, disable, destroy.</summary>
public abstract class Component
{
    private SceneObject? _object;
    private bool _isEnabled = true;

    public SceneObject Object =>
        _object ?? throw new InvalidOperationException($"{GetType().Name} sits on no object yet.");

    internal SceneObject? ObjectOrNull => _object;

    public RectNode Rect => Object.Rect;

    public string Name => _object?.Name ?? "";

    public bool Enabled
    {
        get => _isEnabled;
        set
        {
            if (_isEnabled == value)
                return;
            _isEnabled = value;
            if (_object is { ActiveInTree: true })
                Lifecycle.Refresh(this);
        }
    }

    /// <summary>Whether the component is enabled and its object active. True inside the enable step, false inside the
    /// disable step.</summary>
    public bool ActiveAndEnabled => _isEnabled && Phase < LifePhase.Ending && _object is { ActiveInTree: true };

    /// <summary>False once the destroy step has run. References to the component should then be treated as
    /// null.</summary>
    public bool Exists => Phase != LifePhase.Ended;

    internal LifePhase Phase { get; set; }

    /// <summary>Whether the enable step has run, but not yet the disable step.</summary>
    internal bool IsSwitchedOn { get; set; }

    /// <summary>Removes the component from its object, after its disable and destroy steps.</summary>
    public void Destroy()
    {
        if (Phase >= LifePhase.Ending)
            return;
        Lifecycle.End(this);
        _object?.Remove(this);
    }

    public override string ToString() => $"{_object?.Path}[{GetType().Name}]";

    internal void Attach(SceneObject target) => _object = target;

    /// <summary>Whether an object can have only one component of this type.</summary>
    protected internal virtual bool IsSingle => false;

    /// <summary>Runs when the component is added to an object, before it wakes.</summary>
    protected internal virtual void AttachedStep() { }

    protected internal virtual void WakeStep() { }

    protected internal virtual void EnableStep() { }

    protected internal virtual void DisableStep() { }

    protected internal virtual void DestroyStep() { }
}
