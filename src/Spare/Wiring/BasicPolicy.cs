namespace Orvo.Core;

/// <summary>A decision that a controller leaves to a component on the same object.</summary>
public abstract class BasicPolicy<T> : BasicBehaviour
{
    public SceneEvent OnBegin { get; init; } = [];
    public SceneEvent OnEnd { get; init; } = [];

    public virtual void Begin(T controller) { }

    public virtual void End(T controller) { }

    public virtual void Enter(T controller) { }

    public virtual void Exit(T controller) { }

    public virtual void Execute(T controller) { }
}
