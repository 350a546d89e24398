namespace Orvo.Core.Container;

/// <summary>A pool of objects from a template. Idle ones are inactive, and can be moved to another parent.</summary>
public class SceneObjectPool<T>(Template<T> template, SceneObject? parent = null, SceneObject? poolParent = null)
    : ObjectPool<T>(uint.MaxValue) where T : Component
{
    /// <summary>The parent of rented items. If null, they stay where they are.</summary>
    public SceneObject? Parent { get; set; } = parent;

    /// <summary>The parent of idle items.</summary>
    public SceneObject? PoolParent { get; set; } = poolParent;

    protected override T CreatePoolItem() => template.Make(Parent);

    protected override void OnWillRent(T item)
    {
        if (Parent is not null && item.Object.Parent != Parent)
            item.Object.SetParent(Parent, keepWorldTransform: true);
        item.Object.Active = true;
    }

    protected override void OnWillReturn(T item)
    {
        item.Object.Active = false;
        if (PoolParent is not null)
            item.Object.SetParent(PoolParent, keepWorldTransform: true);
    }

    protected override void OnClear(T item)
    {
        if (item.IsAlive())
            item.Object.Destroy();
    }
}
