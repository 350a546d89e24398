namespace Orvo.UI;

/// <summary>Can be linked to another component.</summary>
public abstract class LinkedBehaviour : LifecycleBehaviour
{
    private readonly Link _link;

    protected LinkedBehaviour() => _link = new(this);

    public object? Target { get => _link.Target; set => _link.Target = value; }

    /// <summary>Another component has linked itself to this one.</summary>
    public virtual void OnSourceLinked() { }
}
