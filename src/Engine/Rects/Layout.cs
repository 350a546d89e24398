namespace Engine;

/// <summary>Computes the positions and sizes of objects that arrange their children, or fit their content. After a
/// change, the affected objects are arranged again in the same frame.</summary>
public sealed partial class Layout
{
    /// <summary>How many times objects are arranged at most until nothing changes any more. If that isn't enough, some
    /// of them keep changing one another.</summary>
    private const int MaxRounds = 8;

    /// <summary>The objects that have to be arranged, with all groups above them.</summary>
    private readonly HashSet<SceneObject> _dirty = [];

    /// <summary>The objects that got another size from their parent in this pass, and have to arrange their children to
    /// fit it.</summary>
    private readonly HashSet<SceneObject> _fitted = [];

    /// <summary>The objects that are arranged horizontally, but not yet vertically.</summary>
    private readonly HashSet<SceneObject> _awaitingVertical = [];
    /// <summary>The objects that may have another size, and have listeners for it.</summary>
    private readonly List<SceneObject> _resized = [];
    private List<SceneObject>? _spareRoots = [];

    /// <summary>The object that arranges its children at the moment. What it changes about them needs no further
    /// round.</summary>
    private SceneObject? _arranging;

    private static int _lastPass;

    /// <summary>The number of the current pass, by which groups know whether they were measured in it. 0 outside of
    /// passes.</summary>
    internal static int Pass { get; private set; }

    /// <summary>Arranges everything below this object now, for callers that need the sizes.</summary>
    public void ForceUpdate(SceneObject target)
    {
        Arrange(target);
        // Groups below objects without a layout are arranged in the next round, as are those whose children hadn't
        // found their sizes.
        for (var round = 1; round < MaxRounds && ArrangeDirty(target); round++)
        {
        }
    }

    internal void Run()
    {
        for (var round = 0; _dirty.Count > 0 || _resized.Count > 0; round++)
        {
            if (round == MaxRounds)
            {
                var unsettled = _dirty.Concat(_resized).First();
                Log.Warning($"[Layout] Still not settled after {MaxRounds} rounds, at {unsettled}");
                _dirty.Clear();
                _resized.Clear();
                return;
            }

            ArrangeDirty();
            _dirty.RemoveWhere(static m => !m.ActiveInTree);
            NotifySizeChanges();
        }
    }

    /// <summary>Arranges the objects that have to be, or only those within a tree. Returns false if there were
    /// none.</summary>
    private bool ArrangeDirty(SceneObject? within = null)
    {
        // A group may force the layout of another tree while it is arranged, so the list can be in use.
        var roots = _spareRoots ?? [];
        _spareRoots = null;
        foreach (var target in _dirty)
        {
            if (!target.ActiveInTree || (within is not null && target != within && !target.IsBelow(within)))
                continue;
            var outermost = target;
            while (outermost != within && outermost.Parent is { } parent && _dirty.Contains(parent))
                outermost = parent;
            roots.Add(outermost);
        }

        // Outer groups first, since they may decide the size of the inner ones.
        roots.Sort(static (a, b) => (a.Depth, a.Id).CompareTo((b.Depth, b.Id)));
        for (var i = 0; i < roots.Count; i++)
        {
            if (roots[i].ActiveInTree && (i == 0 || roots[i] != roots[i - 1]))
                Arrange(roots[i]);
        }

        var any = roots.Count > 0;
        roots.Clear();
        _spareRoots = roots;
        return any;
    }

    private void Arrange(SceneObject root)
    {
        var previous = Pass;
        for (var axis = 0; axis < 2; axis++)
        {
            Pass = ++_lastPass;
            Arrange(root, axis);
        }

        Pass = previous;
        _awaitingVertical.Clear();
        // These weren't reached, because objects without a layout lie between.
        _dirty.UnionWith(_fitted);
        _fitted.Clear();
    }

    private void Arrange(SceneObject target, int axis)
    {
        _fitted.Remove(target);
        // Objects that are changed from here on are arranged once more.
        if (axis == 0)
        {
            _dirty.Remove(target);
            _awaitingVertical.Add(target);
        }

        if (target.Arranger is not null)
        {
            var previous = _arranging;
            _arranging = target;
            // Makes the rectangle now if there is none. Later it would change the list of components during the loop.
            _ = target.Rect;
            try
            {
                // The object's own size comes first, since it limits the children.
                foreach (var component in target.ComponentList)
                {
                    if (component is SizeToContent { Enabled: true } fitter)
                        fitter.Arrange(axis);
                }

                foreach (var component in target.ComponentList)
                {
                    if (component is IArranger arranger and not SizeToContent && component.Enabled)
                        arranger.Arrange(axis);
                }
            }
            catch (Exception error)
            {
                LogOutput.WriteException(error, target.Path);
            }

            _arranging = previous;
        }

        foreach (var child in target.ChildList)
        {
            if (child is { ActiveInTree: true, Arranger: not null } && HasWork(child, axis))
                Arrange(child, axis);
        }
    }

    private bool HasWork(SceneObject target, int axis) =>
        _fitted.Contains(target) || (axis == 0 ? _dirty : _awaitingVertical).Contains(target);

    private void NotifySizeChanges()
    {
        // Listeners may resize other objects, whose listeners are called in the next round.
        var count = _resized.Count;
        for (var i = 0; i < count; i++)
        {
            var target = _resized[i];
            if (!target.ActiveInTree || target.Rect.Size == target.Rect.LastNotifiedSize)
                continue;
            target.Rect.LastNotifiedSize = target.Rect.Size;
            for (var c = 0; c < target.ComponentList.Count; c++)
            {
                if (target.ComponentList[c] is { ActiveAndEnabled: true } component and ISizeListener listener)
                    NotifySizeChanged(component, listener);
            }
        }

        _resized.RemoveRange(0, count);
    }

    private static void NotifySizeChanged(Component component, ISizeListener listener)
    {
        try
        {
            listener.SizeChanged();
        }
        catch (Exception error)
        {
            LogOutput.WriteException(error, component.ToString());
        }
    }
}
