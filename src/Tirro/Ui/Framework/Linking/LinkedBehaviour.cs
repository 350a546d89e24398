namespace Orvo.UI;

/// Can be linked to another component, once it is awake.
public abstract class LinkedBehaviour : LifecycleBehaviour
{
    private Link? _link;

    public object? Target
    {
        get => _link?.Target;
        set => (_link ?? throw new InvalidOperationException($"{this} can't be linked before it wakes.")).Target = value;
    }

    /// Another component has linked itself to this one.
    public virtual void OnSourceLinked() { }

    protected override void WakeStep()
    {
        base.WakeStep();
        _link = new(this);
    }
}
