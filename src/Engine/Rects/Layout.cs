namespace Engine;

/// <summary>Arranges whatever is marked, until nothing is marked.</summary>
public sealed partial class Layout
{
    private const int MaxRounds = 8;

    /// <summary>Have to be arranged, with all groups that they stand in.</summary>
    private readonly HashSet<SceneObject> _dirty = [];

    /// <summary>Got another size from above in the present pass, and arrange themselves in it.</summary>
    private readonly HashSet<SceneObject> _fitted = [];

    /// <summary>Arranged horizontally, and still to be arranged vertically.</summary>
    private readonly HashSet<SceneObject> _awaitingVertical = [];
    private readonly List<SceneObject> _resized = [];
    private List<SceneObject>? _spareRoots = [];
    private SceneObject? _arranging;
    private static int _lastPass;

    /// <summary>Tells one pass from the next, so that groups need to measure only once in each. 0 while nothing is
    /// arranged.</summary>
    internal static int Pass { get; private set; }

    /// <summary>Places everything below this object at once, for callers that need the sizes now.</summary>
    public void ForceUpdate(SceneObject target)
    {
        Arrange(target);
        // What lies behind plain objects in between has its own turn, as has what was arranged before its parts had
        // found their sizes.
        for (var round = 1; round < MaxRounds && ArrangeMarked(target); round++)
        {
        }
    }

    internal void Run()
    {
        for (var round = 0; _dirty.Count > 0 || _resized.Count > 0; round++)
        {
            if (round == MaxRounds)
            {
                var restless = _dirty.Concat(_resized).First();
                Log.Warning($"[Layout] Still not settled after {MaxRounds} rounds, at {restless}");
                _dirty.Clear();
                _resized.Clear();
                return;
            }

            ArrangeMarked();
            _dirty.RemoveWhere(static m => !m.ActiveInTree);
            NotifySizeChanges();
        }
    }

    /// <summary>Arranges all that is marked, or what of it lies within one tree. False if there was nothing.</summary>
    private bool ArrangeMarked(SceneObject? within = null)
    {
        // Whoever arranges may ask for another tree to be laid out now.
        var roots = _spareRoots ?? [];
        _spareRoots = null;
        foreach (var target in _dirty)
        {
            if (!target.ActiveInTree || within is not null && target != within && !target.IsBelow(within))
                continue;
            var top = target;
            while (top != within && top.Parent is { } parent && _dirty.Contains(parent))
                top = parent;
            roots.Add(top);
        }

        // Outer ones first: they may settle the size of what lies further in.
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
        var outer = Pass;
        for (var axis = 0; axis < 2; axis++)
        {
            Pass = ++_lastPass;
            Arrange(root, axis);
        }

        Pass = outer;
        _awaitingVertical.Clear();
        // What lies behind plain objects was not reached.
        _dirty.UnionWith(_fitted);
        _fitted.Clear();
    }

    private void Arrange(SceneObject target, int axis)
    {
        _fitted.Remove(target);
        // Whoever is marked from here on is arranged once more.
        if (axis == 0)
        {
            _dirty.Remove(target);
            _awaitingVertical.Add(target);
        }

        if (target.Arranger is not null)
        {
            var outer = _arranging;
            _arranging = target;
            // A rectangle that nobody has asked for yet would join the list of components while it is walked.
            _ = target.Rect;
            try
            {
                // The object's own size first: it is the room that the children get.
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

            _arranging = outer;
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
        // Whoever hears of a size may change others; those are told in the next round.
        var count = _resized.Count;
        for (var i = 0; i < count; i++)
        {
            var target = _resized[i];
            if (!target.ActiveInTree || target.Rect.Size == target.Rect.LastNotifiedSize)
                continue;
            target.Rect.LastNotifiedSize = target.Rect.Size;
            for (var c = 0; c < target.ComponentList.Count; c++)
            {
                if (target.ComponentList[c] is { ActiveAndEnabled: true } component and ISizeChanged listener)
                    NotifySizeChanged(component, listener);
            }
        }

        _resized.RemoveRange(0, count);
    }

    private static void NotifySizeChanged(Component component, ISizeChanged listener)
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
