namespace Orvo.UI;

/// <summary>A component that can be linked to another one.</summary>
public abstract class LinkedBehaviour : LifecycleBehaviour
{
    private readonly Link _link;

    protected LinkedBehaviour() => _link = new(this);

    public object? Target { get => _link.Target; set => _link.Target = value; }

    /// <summary>Called when another component was linked to this one.</summary>
    public virtual void OnSourceLinked() { }
}
