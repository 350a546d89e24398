using System.Collections;

namespace Engine;

/// A named node of a scene: it holds components and other objects, in the order in which they are drawn,
/// hit and laid out. A tree is built with initialisers; a component that already sits on an object of its own
/// is added together with that object.
public sealed partial class SceneObject : IEnumerable
{
    private static readonly List<SceneObject> NoChildren = [];
    private static int _lastId;

    private readonly List<Component> _components = new(3);
    private List<SceneObject>? _children;
    private RectNode? _rect;
    private bool _active;

    public SceneObject(string name = "", bool active = true) => (Name, _active) = (name, active);

    public string Name { get; set; }
    public string Tag { get; set; } = "";
    public string Layer { get; set; } = "";

    /// Unique among all objects of this run.
    public int Id { get; } = Interlocked.Increment(ref _lastId);

    public SceneObject? Parent { get; private set; }

    /// The scene whose root this object or one of its ancestors is. None for a tree still being built.
    public Scene? Scene { get; private set; }

    public IReadOnlyList<SceneObject> Children => ChildList;
    public IReadOnlyList<Component> Components => _components;

    /// The object's rectangle. An object that was given none fills its parent.
    public RectNode Rect
    {
        get
        {
            if (_rect is null)
                Add(RectNode.Fill());
            return _rect!;
        }
    }

    internal RectNode? RectOrNone => _rect;

    /// For walks in every frame, which may not allocate. Never to be changed through this.
    internal List<SceneObject> ChildList => _children ?? NoChildren;

    internal List<Component> ComponentList => _components;

    /// What arranges the children or fits the object to its content.
    internal IArranger? Arranger { get; private set; }

    /// A component wants to know when the rectangle changes its size.
    internal bool HearsSize { get; private set; }

    /// "/root/…/name"
    public string Path => (Parent?.Path ?? "") + "/" + Name;

    public SceneObject Root => Parent?.Root ?? this;

    IEnumerator IEnumerable.GetEnumerator() => Children.GetEnumerator();

    public override string ToString() => Path;

    /// Adds a component. On an active object its wake and enable steps run inside this call.
    /// One that already sits on an object brings that object along as a child.
    public void Add(Component component)
    {
        if (component.ObjectOrNone is { } own)
        {
            Add(own);
            return;
        }

        if (component.IsSingle)
            ThrowIfThere(component.GetType());
        component.Attach(this);
        _components.Add(component);
        if (component is RectNode rect)
        {
            Contract.Precondition(_rect is null, "An object has one rectangle.");
            _rect = rect;
        }

        if (component is IArranger arranger)
            Arranger ??= arranger;
        HearsSize |= component is ISizeChanged;
        component.AttachedStep();
        if (ActiveInTree)
            Life.Begin(component);
    }

    public void Add(SceneObject child) => child.SetParent(this);

    /// Adds a component of this kind unless there is one; for those that others can't do without.
    public T Require<T>() where T : Component, new()
    {
        if (Get<T>() is { } found)
            return found;
        var made = new T();
        Add(made);
        return made;
    }

    private void ThrowIfThere(Type type)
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
            Arranger = Get<IArranger>();
    }
}
