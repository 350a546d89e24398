namespace Orvo.UI;

/// Can be linked to another component.
public abstract class LinkedBehaviour : LifecycleBehaviour
{
    private readonly Link _link;

    protected LinkedBehaviour() => _link = new(this);

    public object? Target { get => _link.Target; set => _link.Target = value; }

    /// Another component has linked itself to this one.
    public virtual void OnSourceLinked() { }
}
