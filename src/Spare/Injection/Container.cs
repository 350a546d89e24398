namespace Tamsil.Injection;

/// <summary>Gives scene components what they need, by its type and perhaps an identifier. One inside another gives all
/// that the outer one has, too. Making one costs next to nothing, so that each of thousands of list items can have its
/// own.</summary>
public sealed class Container(Container? outer = null)
{
    private readonly List<Binding> _bindings = [];

    /// <summary>The newest binding of a type counts.</summary>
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
            if (_bindings[i].Gives(typeof(T), identifier))
                return (T)_bindings[i].Get(this);
        }

        return outer?.ResolveOptional<T>(identifier);
    }

    /// <summary>Gives every component of a tree what it asks for, from the top. To be done before the tree comes to
    /// life.</summary>
    public SceneObject Inject(SceneObject tree)
    {
        for (var i = 0; i < tree.Components.Count; i++)
            (tree.Components[i] as IInjected)?.Inject(this);
        for (var i = 0; i < tree.Children.Count; i++)
            Inject(tree.Children[i]);
        return tree;
    }
}

/// <summary>A component that a container gives what it needs.</summary>
public interface IInjected
{
    void Inject(Container container);
}
