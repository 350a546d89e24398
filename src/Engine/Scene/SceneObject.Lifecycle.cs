namespace Engine;

// Whether the object is active, and its end.
public sealed partial class SceneObject
{
    /// <summary>The object's own flag. Whether it is active also depends on its ancestors: see
    /// <see cref="ActiveInTree"/>.</summary>
    public bool Active
    {
        get => _isActive;
        set
        {
            if (_isActive == value)
                return;
            _isActive = value;
            Lifecycle.Refresh(this);
        }
    }

    /// <summary>Whether the object and all its ancestors are active, and it belongs to a scene.</summary>
    public bool ActiveInTree { get; internal set; }

    /// <summary>False once the object's destroy steps have run. References to it should then be treated as
    /// null.</summary>
    public bool Exists { get; internal set; } = true;

    /// <summary>Whether the object was destroyed in this frame: it has left its parent and gets no updates, but its
    /// disable and destroy steps are still to come.</summary>
    internal bool IsPendingDestroy { get; private set; }

    /// <summary>Removes the object from its parent at once. Its disable and destroy steps run at the end of the
    /// frame.</summary>
    public void Destroy()
    {
        if (IsPendingDestroy || !Exists)
            return;
        BeginDestroy();
        if (Stage.Current is { } stage)
            stage.PendingDestroy.Add(this);
        else
            Lifecycle.End(this);
    }

    public void DestroyChildren()
    {
        foreach (var child in ChildList.ToArray())
            child.Destroy();
    }

    /// <summary>Destroys the object after this many scaled seconds.</summary>
    public void Destroy(float seconds) => Stage.Current?.Delays.Call(seconds, Destroy);

    /// <summary>Runs the disable and destroy steps inside this call.</summary>
    public void DestroyNow()
    {
        if (!Exists)
            return;
        if (!IsPendingDestroy)
            BeginDestroy();
        Lifecycle.End(this);
    }

    private void BeginDestroy()
    {
        Leave();
        MarkPendingDestroy();
    }

    private void MarkPendingDestroy()
    {
        IsPendingDestroy = true;
        if (_children is not null)
        {
            foreach (var child in _children)
                child.MarkPendingDestroy();
        }
    }
}
