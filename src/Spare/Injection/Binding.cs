/*
 * Holds a factory, an identifier and callbacks, set through chained calls that return the binding
 * itself. A container asks Matches whether a request fits, then Get for the object, which throws
 * if To was never called.
 */
namespace Tamsil.Injection;

/// <summary>Tells a container which object to provide for certain types.</summary>
public sealed class Binding(IReadOnlyList<Type> contracts)
{
    private Func<Container, object>? _create;
    private Action<object>? _onMade;
    private object? _identifier;
    private bool _isSingle;
    private object? _singleInstance;

    public IReadOnlyList<Type> Contracts => contracts;

    public Binding To(Func<Container, object> create)
    {
        _create = create;
        return this;
    }

    /// <summary>
    /// Being single, a given object is passed to the OnCreated callbacks only on the first request.
    /// </summary>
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
    public Binding OnCreated(Action<object> didMake)
    {
        _onMade += didMake;
        return this;
    }

    /// <summary>
    /// The type has to be listed itself: a request for a base type of a contract doesn't match.
    /// </summary>
    internal bool Matches(Type contract, object? identifier) =>
        Equals(_identifier, identifier) && contracts.Contains(contract);

    internal object Get(Container container)
    {
        if (_singleInstance is not null)
            return _singleInstance;
        var instance = (_create ?? throw new InvalidOperationException($"{contracts[0]} is bound to nothing."))(
            container);
        // Stored before the callbacks run, so one that requests this binding again gets the same
        // instance.
        if (_isSingle)
            _singleInstance = instance;
        _onMade?.Invoke(instance);
        return instance;
    }
}
