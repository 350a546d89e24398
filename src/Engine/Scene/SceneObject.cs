using System.Collections;

namespace Engine;

/// <summary>A named node of a scene: it holds components and other objects, in the order in which they are drawn, hit
/// and laid out. A tree is built with initialisers; a component that already sits on an object of its own is added
/// together with that object.</summary>
public sealed partial class SceneObject : IEnumerable
{
    private static readonly List<SceneObject> NoChildren = [];
    private static int _lastId;

    private readonly List<Component> _components = new(3);
    private List<SceneObject>? _children;
    private RectNode? _rect;
    private bool _active;

    public SceneObject(string name = "", bool active = true)
    {
        Name = name;
        _active = active;
    }

    public string Name { get; set; }
    public string Tag { get; set; } = "";
    public string Layer { get; set; } = "";

    /// <summary>Unique among all objects of this run.</summary>
    public int Id { get; } = Interlocked.Increment(ref _lastId);

    public SceneObject? Parent { get; private set; }

    /// <summary>The scene whose root this object or one of its ancestors is. None for a tree still being
    /// built.</summary>
    public Scene? Scene { get; private set; }

    public IReadOnlyList<SceneObject> Children => ChildList;
    public IReadOnlyList<Component> Components => _components;

    /// <summary>The object's rectangle. An object that was given none fills its parent.</summary>
    public RectNode Rect
    {
        get
        {
            if (_rect is null)
                Add(RectNode.Fill());
            return _rect!;
        }
    }

    internal RectNode? RectOrNull => _rect;

    /// <summary>For walks in every frame, which may not allocate. Never to be changed through this.</summary>
    internal List<SceneObject> ChildList => _children ?? NoChildren;

    internal List<Component> ComponentList => _components;

    /// <summary>What arranges the children or fits the object to its content.</summary>
    internal IArranger? Arranger { get; private set; }

    /// <summary>A component wants to know when the rectangle changes its size.</summary>
    internal bool HasSizeListeners { get; private set; }

    /// <summary>"/root/…/name"</summary>
    public string Path => (Parent?.Path ?? "") + "/" + Name;

    public SceneObject Root => Parent?.Root ?? this;

    IEnumerator IEnumerable.GetEnumerator() => Children.GetEnumerator();

    public override string ToString() => Path;

    /// <summary>Adds a component. On an active object its wake and enable steps run inside this call. One that already
    /// sits on an object brings that object along as a child.</summary>
    public void Add(Component component)
    {
        if (component.ObjectOrNull is { } own)
        {
            Add(own);
            return;
        }

        if (component.IsSingle)
            ThrowIfPresent(component.GetType());
        component.Attach(this);
        _components.Add(component);
        if (component is RectNode rect)
        {
            Contract.Precondition(_rect is null, "An object has one rectangle.");
            _rect = rect;
        }

        if (component is IArranger arranger)
            Arranger ??= arranger;
        HasSizeListeners |= component is ISizeChanged;
        component.AttachedStep();
        if (ActiveInTree)
            Lifecycle.Begin(component);
    }

    public void Add(SceneObject child) => child.SetParent(this);

    /// <summary>Adds a component of this kind unless there is one; for those that others can't do without.</summary>
    public T Require<T>() where T : Component, new()
    {
        if (this.Get<T>() is { } found)
            return found;
        var made = new T();
        Add(made);
        return made;
    }

    /// <summary>Shows a live object a second time, with its present texts and colours; new objects come from a
    /// template. The components are made anew and take over the public members. References and bindings inside the tree
    /// point inside the copy; listeners that code has added stay behind. The copy stands below the parent, or beside
    /// the original: where that one does in its parent, or on the screen.</summary>
    public SceneObject Copy(SceneObject? parent = null, bool keepPlace = false) =>
        Copier.Copy(this, parent ?? Parent, keepPlace);

    private void ThrowIfPresent(Type type)
    {
        if (_components.Exists(c => c.GetType() == type))
            throw new InvalidOperationException($"{Path} has a {type.Name} already.");
    }

    internal void Remove(Component component)
    {
        _components.Remove(component);
        if (component == _rect)
            _rect = null;
        if (component == Arranger)
            Arranger = this.Get<IArranger>();
    }
}
