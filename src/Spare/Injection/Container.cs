namespace Tamsil.Injection;

/// <summary>Provides dependencies to scene components, by type and optional identifier. Containers can be nested, and
/// inherit the bindings of the outer one. They are cheap, so each of thousands of list items can have its
/// own.</summary>
public sealed class Container(Container? outer = null)
{
    private readonly List<Binding> _bindings = [];

    /// <summary>Adds a binding for these types. The newest one is used.</summary>
    public Binding Bind(params IReadOnlyList<Type> contracts)
    {
        Binding binding = new(contracts);
        _bindings.Add(binding);
        return binding;
    }

    public T Resolve<T>(object? identifier = null) where T : class =>
        ResolveOptional<T>(identifier) ?? throw new InvalidOperationException(
            $"Nothing is bound to {typeof(T)}" + (identifier is null ? "." : $" with the identifier {identifier}."));

    public T? ResolveOptional<T>(object? identifier = null) where T : class
    {
        for (var i = _bindings.Count - 1; i >= 0; i--)
        {
            if (_bindings[i].Matches(typeof(T), identifier))
                return (T)_bindings[i].Get(this);
        }

        return outer?.ResolveOptional<T>(identifier);
    }

    /// <summary>Injects the components of a tree, from the top down. Has to be called before the tree becomes
    /// active.</summary>
    public SceneObject Inject(SceneObject tree)
    {
        for (var i = 0; i < tree.Components.Count; i++)
            (tree.Components[i] as IInjected)?.Inject(this);
        for (var i = 0; i < tree.Children.Count; i++)
            Inject(tree.Children[i]);
        return tree;
    }
}

/// <summary>A component that gets its dependencies from a container.</summary>
public interface IInjected
{
    void Inject(Container container);
}
