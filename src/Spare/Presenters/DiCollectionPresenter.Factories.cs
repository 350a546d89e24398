/*
 * Creates the child object for a key, either with an injected factory or from the template. The
 * static Bind methods put factories into a container, Inject resolves and stores them, and
 * ConstructItemObject calls one, so they have to run in that order. The factory receives a cursor
 * that narrows the whole collection to one item, and a child made from a template is injected from
 * its own inner container, where that cursor is bound.
 */
namespace Tamsil.Injection;

using Orvo.Core;

// How children are created.
public abstract partial class DiCollectionPresenter<TCollection, TEnumerationItem, TKey, TItem>
{
    /// <summary>
    /// Used only while _factoryMutable is null. Its children get a cursor they can read but not
    /// change.
    /// </summary>
    private Func<IObservable<TItem>, SceneObject>? _factory;
    private Func<IMutableObservable<TItem>, SceneObject>? _factoryMutable;

    public Template<ViewModelComponent<TItem>>? ItemTemplate { get; set; }

    /// <summary>The parent of children that are created from the template.</summary>
    public SceneObject? ItemContainer { get; set; }

    /// <summary>Binds a factory for children whose parent the caller gives. Presenters use the one with a fixed
    /// parent.</summary>
    public static Binding BindItemFactory(Container container, Template<ViewModelComponent<TItem>> template) =>
        container.Bind(typeof(Func<SceneObject, IObservable<TItem>, SceneObject>)).To(
            new Func<SceneObject, IObservable<TItem>, SceneObject>(
                (parent, item) => CreateChild(CreateItemContainer(container, item), template, parent)));

    /// <summary>Binds the factory that presenters get from the container. All children have this parent.</summary>
    public static Binding BindItemFactory(
        Container container, Template<ViewModelComponent<TItem>> template, SceneObject parent) =>
        container.Bind(typeof(Func<IObservable<TItem>, SceneObject>)).To(
            new Func<IObservable<TItem>, SceneObject>(
                item => CreateChild(CreateItemContainer(container, item), template, parent)));

    /// <summary>
    /// Binds the read-only factory too, so consumers can ask for either type and get children of
    /// the same template.
    /// </summary>
    public static Binding BindItemFactoryMutable(Container container, Template<ViewModelComponent<TItem>> template)
    {
        BindItemFactory(container, template);
        return container.Bind(typeof(Func<SceneObject, IMutableObservable<TItem>, SceneObject>)).To(
            new Func<SceneObject, IMutableObservable<TItem>, SceneObject>(
                (parent, item) => CreateChild(CreateItemContainer(container, item), template, parent)));
    }

    public static Binding BindItemFactoryMutable(
        Container container, Template<ViewModelComponent<TItem>> template, SceneObject parent)
    {
        BindItemFactory(container, template, parent);
        return container.Bind(typeof(Func<IMutableObservable<TItem>, SceneObject>)).To(
            new Func<IMutableObservable<TItem>, SceneObject>(
                item => CreateChild(CreateItemContainer(container, item), template, parent)));
    }

    /// <summary>
    /// The factories are stored before the base class is injected, so ConstructItemObject can
    /// already work if that step presents the model.
    /// </summary>
    public override void Inject(Container container)
    {
        InjectDependencies(
            container.ResolveOptional<Func<IObservable<TItem>, SceneObject>>(),
            container.ResolveOptional<Func<IMutableObservable<TItem>, SceneObject>>(), container);
        base.Inject(container);
    }

    /// <summary>
    /// An injected factory takes precedence over the template. Without one, the template, its
    /// parent and the container are all required, and if any of them is null this throws.
    /// </summary>
    public void InjectDependencies(
        Func<IObservable<TItem>, SceneObject>? factory, Func<IMutableObservable<TItem>, SceneObject>? factoryMutable,
        Container? container)
    {
        var hasFactory = factory is not null || factoryMutable is not null;
        _factory = factory;
        _factoryMutable = factoryMutable;
        // The patterns copy both properties into locals, which the factory below captures. Setting
        // ItemTemplate or ItemContainer afterwards therefore has no effect until the next
        // injection.
        if (ItemTemplate is not { } template || ItemContainer is not { } parent || container is null)
        {
            if (!hasFactory)
            {
                throw new InvalidOperationException(
                    $"{Name}.{GetType().Name} requires either {typeof(Func<IObservable<TItem>, SceneObject>)} or " +
                    $"{typeof(Func<IMutableObservable<TItem>, SceneObject>)}, or else {nameof(ItemTemplate)} and " +
                    $"{nameof(ItemContainer)} to be set.");
            }
        }
        else if (hasFactory)
        {
            Log.Warning(
                $"{Name},{GetType().Name}: {nameof(ItemTemplate)} and {nameof(ItemContainer)} are ignored because a " +
                "factory was also injected");
        }
        else
        {
            _factoryMutable = item => CreateChild(CreateItemContainer(container, item), template, parent);
        }
    }

    /// <summary>
    /// Present calls this only for a key with neither a shown nor a pooled child, and records the
    /// returned child itself.
    /// </summary>
    public SceneObject ConstructItemObject(TKey key)
    {
        // ModelDidUpdate notifies children through this entry, so it has to be stored under the
        // same key for as long as the child is shown or pooled.
        var source = _itemSources[key] = new(this);
        // The mutable factory wins if both are set. When its child changes the item,
        // UpdateCollection builds a collection with the new value for this key, and the source
        // passes that swap on to the presenter.
        return _factoryMutable is not null
            ? _factoryMutable(source.CursorGetSet(
                items => ItemFor(items, key), (items, value) => UpdateCollection(items, key, value)))
            : (_factory ?? throw new InvalidOperationException($"{this} has no factory yet."))(
                ((IObservable<TCollection>)source).Cursor(items => ItemFor(items, key)));
    }

    /// <summary>
    /// Each child gets its own container because the item is bound by type: in the shared outer
    /// one, the cursors of siblings would compete for the same binding.
    /// </summary>
    private static Container CreateItemContainer(Container outer, IObservable<TItem> item)
    {
        Container inner = new(outer);
        inner.BindCursor(item);
        return inner;
    }

    private static Container CreateItemContainer(Container outer, IMutableObservable<TItem> item)
    {
        Container inner = new(outer);
        inner.BindCursor(item);
        return inner;
    }

    private static SceneObject CreateChild(
        Container container, Template<ViewModelComponent<TItem>> template, SceneObject parent)
    {
        // Injected before it is added to the parent, so the child has its item by the time it
        // joins the scene.
        var child = container.Inject(template());
        parent.Add(child);
        return child;
    }
}
