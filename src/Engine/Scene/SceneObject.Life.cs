namespace Engine;

public sealed partial class SceneObject
{
    /// <summary>The object's own flag; see <see cref="ActiveInTree"/> for whether it counts.</summary>
    public bool Active
    {
        get => _active;
        set
        {
            if (_active == value)
                return;
            _active = value;
            Lifecycle.Refresh(this);
        }
    }

    /// <summary>Active in the hierarchy: it and all above it are active, and it stands in a scene.</summary>
    public bool ActiveInTree { get; internal set; }

    /// <summary>False once the object's destroy steps have run. Every reference to it then counts as missing.</summary>
    public bool Exists { get; internal set; } = true;

    /// <summary>Destroyed, but not swept yet: no longer listed, no updates, still subscribed.</summary>
    internal bool IsPendingDestroy { get; private set; }

    /// <summary>Takes the object out of its parent at once; its disable and destroy steps run at the end of the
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

    /// <summary>Destroys the object after so many scaled seconds.</summary>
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
