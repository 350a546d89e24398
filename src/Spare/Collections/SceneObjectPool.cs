namespace Orvo.Core.Container;

/// <summary>Copies of a template object; idle ones are switched off and may be parked below an object of their
/// own.</summary>
public class SceneObjectPool<T>(Template<T> template, SceneObject? parent = null, SceneObject? poolParent = null)
    : ObjectPool<T>(uint.MaxValue) where T : Component
{
    /// <summary>Where rented items live; without one they stay where they are.</summary>
    public SceneObject? Parent { get; set; } = parent;

    /// <summary>Where idle items wait.</summary>
    public SceneObject? PoolParent { get; set; } = poolParent;

    protected override T CreatePoolItem() => template.Make(Parent);

    protected override void OnWillRent(T item)
    {
        if (Parent is not null && item.Object.Parent != Parent)
            item.Object.SetParent(Parent, keepPlace: true);
        item.Object.Active = true;
    }

    protected override void OnWillReturn(T item)
    {
        item.Object.Active = false;
        if (PoolParent is not null)
            item.Object.SetParent(PoolParent, keepPlace: true);
    }

    protected override void OnClear(T item)
    {
        if (item.IsAlive())
            item.Object.Destroy();
    }
}
