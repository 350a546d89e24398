using System.Collections;

namespace Engine;

/// <summary>A node of the scene: it has components and child objects, in the order in which they are drawn, hit and
/// laid out. Trees are built with initialisers. Adding a component that already belongs to an object adds that object
/// as a child.</summary>
public sealed partial class SceneObject : IEnumerable
{
    private static readonly List<SceneObject> NoChildren = [];
    private static int _lastId;

    private readonly List<Component> _components = new(3);
    private List<SceneObject>? _children;
    private RectNode? _rect;
    private bool _isActive;

    public SceneObject(string name = "", bool active = true)
    {
        Name = name;
        _isActive = active;
    }

    public string Name { get; set; }

    /// <summary>A text by which code can recognise certain objects.</summary>
    public string Tag { get; set; } = "";

    /// <summary>The name of a group of objects that are drawn or handled alike. The engine doesn't read it.</summary>
    public string Layer { get; set; } = "";

    /// <summary>Unique among all objects of this run.</summary>
    public int Id { get; } = Interlocked.Increment(ref _lastId);

    public SceneObject? Parent { get; private set; }

    /// <summary>The scene that this object's tree belongs to. Null while the tree is being built.</summary>
    public Scene? Scene { get; private set; }

    public IReadOnlyList<SceneObject> Children => ChildList;
    public IReadOnlyList<Component> Components => _components;

    /// <summary>The object's rectangle. Without one, the object gets one that fills its parent.</summary>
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

    /// <summary>The children, for loops that mustn't allocate. Callers don't change the list.</summary>
    internal List<SceneObject> ChildList => _children ?? NoChildren;

    internal List<Component> ComponentList => _components;

    /// <summary>The component that arranges the children, or fits the object to its content.</summary>
    internal IArranger? Arranger { get; private set; }

    /// <summary>Whether a component listens for changes of the rectangle's size.</summary>
    internal bool HasSizeListeners { get; private set; }

    /// <summary>The names from the root to this object: "/root/…/name".</summary>
    public string Path => (Parent?.Path ?? "") + "/" + Name;

    public SceneObject Root => Parent?.Root ?? this;

    IEnumerator IEnumerable.GetEnumerator() => Children.GetEnumerator();

    public override string ToString() => Path;

    /// <summary>Adds a component. On an active object its wake and enable steps have run on return. One that already
    /// belongs to an object brings that object along as a child.</summary>
    public void Add(Component component)
    {
        if (component.ObjectOrNull is { } owner)
        {
            Add(owner);
            return;
        }

        if (component.IsSingle)
            ThrowIfPresent(component.GetType());
        component.Attach(this);
        _components.Add(component);
        if (component is RectNode rect)
        {
            Contract.Precondition(_rect is null, "An object can have only one rectangle.");
            _rect = rect;
        }

        if (component is IArranger arranger)
            Arranger ??= arranger;
        HasSizeListeners |= component is ISizeListener;
        component.AttachedStep();
        if (ActiveInTree)
            Lifecycle.Begin(component);
    }

    public void Add(SceneObject child) => child.SetParent(this);

    /// <summary>Returns the component of this type, which is added if there is none.</summary>
    public T GetOrAdd<T>() where T : Component, new()
    {
        if (this.Get<T>() is { } found)
            return found;
        var created = new T();
        Add(created);
        return created;
    }

    /// <summary>Copies a live object with its current texts and colours; for new objects use a template. The components
    /// are new, and take over the public members. References and bindings inside the tree then point to the copy's
    /// parts; listeners that code has added aren't copied. The copy goes to the parent, or beside the original if that
    /// is null, at its position in the parent or, with <paramref name="keepWorldTransform"/>, on the screen.</summary>
    public SceneObject Copy(SceneObject? parent = null, bool keepWorldTransform = false) =>
        Copier.Copy(this, parent ?? Parent, keepWorldTransform);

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
