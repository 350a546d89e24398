namespace Orvo.Core.Container;

/// Copies of a template object; idle ones are switched off and may be parked below an object of their own.
public class SceneObjectPool<T>(Template<T> template, SceneObject parent, SceneObject? poolParent = null)
    : ObjectPool<T>(uint.MaxValue) where T : Component
{
    protected override T CreatePoolItem() => template.Make(parent);

    protected override void OnWillRent(T item)
    {
        if (item.Object.Parent != parent)
            item.Object.SetParent(parent, keepPlace: true);
        item.Object.Active = true;
    }

    protected override void OnWillReturn(T item)
    {
        item.Object.Active = false;
        if (poolParent is not null)
            item.Object.SetParent(poolParent, keepPlace: true);
    }

    protected override void OnClear(T item)
    {
        if (item.IsAlive())
            item.Object.Destroy();
    }
}
