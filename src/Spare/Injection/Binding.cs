namespace Tamsil.Injection;

/// <summary>The source of an object in a container, and the types for which it is used.</summary>
public sealed class Binding(IReadOnlyList<Type> contracts)
{
    private Func<Container, object>? _make;
    private Action<object>? _didMake;
    private object? _identifier;
    private bool _isSingle;
    private object? _single;

    public IReadOnlyList<Type> Contracts => contracts;

    public Binding To(Func<Container, object> make)
    {
        _make = make;
        return this;
    }

    public Binding To(object instance) => To(_ => instance).AsSingle();

    public Binding WithId(object? identifier)
    {
        _identifier = identifier;
        return this;
    }

    /// <summary>Creates the object on the first request, and returns it for all others.</summary>
    public Binding AsSingle()
    {
        _isSingle = true;
        return this;
    }

    /// <summary>Calls back with each created instance.</summary>
    public Binding OnMade(Action<object> didMake)
    {
        _didMake += didMake;
        return this;
    }

    internal bool Gives(Type contract, object? identifier) =>
        Equals(_identifier, identifier) && contracts.Contains(contract);

    internal object Get(Container container)
    {
        if (_single is not null)
            return _single;
        var made = (_make ?? throw new InvalidOperationException($"{contracts[0]} is bound to nothing."))(container);
        if (_isSingle)
            _single = made;
        _didMake?.Invoke(made);
        return made;
    }
}
