namespace Engine;

// The object's position in the tree.
public sealed partial class SceneObject
{
    /// <summary>The index among its siblings, of which inactive ones count as well.</summary>
    public int Index
    {
        get => Siblings is { } siblings ? Math.Max(0, SiblingOrder.IndexOf(siblings, this)) : 0;
        set
        {
            if (Siblings is not { } siblings || siblings.ElementAtOrDefault(value) == this
                || !SiblingOrder.Move(siblings, this, value))
            {
                return;
            }

            Stage.Current?.Layout.InvalidateOrder(this);
        }
    }

    private List<SceneObject>? Siblings => Parent?._children ?? Scene?.RootList;

    internal int Depth => Parent is null ? 0 : Parent.Depth + 1;

    public bool IsBelow(SceneObject ancestor)
    {
        for (var current = Parent; current is not null; current = current.Parent)
        {
            if (current == ancestor)
                return true;
        }

        return false;
    }

    public void MoveToFront() => Index = int.MaxValue;

    public void MoveToBack() => Index = 0;

    /// <summary>Makes the object the last child of the parent, or a root of its scene if that is null. Keeps the
    /// position in the parent, or on the screen with <paramref name="keepWorldTransform"/>.</summary>
    public void SetParent(SceneObject? parent, bool keepWorldTransform = false)
    {
        if (IsPendingDestroy)
            return;
        for (var ancestor = parent; ancestor is not null; ancestor = ancestor.Parent)
            Contract.Precondition(ancestor != this, "An object can't be moved below itself.");

        var transform = keepWorldTransform ? Rect.ToWorld : default;
        var scene = parent is null ? Scene ?? Stage.Current?.Scenes.Active : parent.Scene;
        Leave();
        Parent = parent;
        if (parent is not null)
            (parent._children ??= []).Add(this);
        else
            scene?.RootList.Add(this);
        Arrive(scene);
        if (keepWorldTransform)
            Rect.SetWorldTransform(transform);
        // Whatever joins a tree that is about to be destroyed is destroyed with it.
        if (parent is { IsPendingDestroy: true })
            MarkPendingDestroy();
        if (parent is { Exists: false })
            Lifecycle.End(this);
        else
            Lifecycle.Refresh(this);
    }

    /// <summary>Makes the object a root that stays when scenes are unloaded.</summary>
    public void MakePersistent()
    {
        var persistent = Stage.Running.Scenes.Persistent;
        if (Parent is not null || Scene != persistent)
            EnterScene(persistent);
    }

    internal void EnterScene(Scene scene)
    {
        if (IsPendingDestroy)
            return;
        Leave();
        Parent = null;
        scene.RootList.Add(this);
        Arrive(scene);
        Lifecycle.Refresh(this);
    }

    private void Leave()
    {
        if (ActiveInTree)
            Stage.Current?.Layout.InvalidateOrder(this);
        else
            Parent?.InvalidatePictureBounds();
        if (Siblings is { } siblings && SiblingOrder.IndexOf(siblings, this) is var index and >= 0)
            siblings.RemoveAt(index);
    }

    private void Arrive(Scene? scene)
    {
        SetScene(scene);
        RectNode.Invalidate(this);
        if (ActiveInTree)
            Stage.Current?.Layout.InvalidateOrder(this);
        else
            Parent?.InvalidatePictureBounds();
    }

    private void SetScene(Scene? scene)
    {
        if (Scene == scene)
            return;
        Scene = scene;
        if (_children is not null)
        {
            foreach (var child in _children)
                child.SetScene(scene);
        }
    }
}
