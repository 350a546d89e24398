using System.Collections;
using System.Runtime.ExceptionServices;

namespace Engine;

/// <summary>The base of all events. Bindings, which are authored with the scene, are called before listeners, which
/// code adds. The arrays are replaced, never changed, so that listeners can come and go while the event is
/// raised.</summary>
public abstract class SceneEventBase<THandler> : IEnumerable, ISceneEvent, IBindable where THandler : Delegate
{
    private THandler[] _bindings = [];
    private THandler[] _listeners = [];

    /// <summary>The number of bindings and listeners.</summary>
    public int Count => _bindings.Length + _listeners.Length;

    /// <summary>Adds a binding in an initialiser: <c>Clicked = { card.Choose }</c>.</summary>
    public void Add(THandler binding) => _bindings = [.. _bindings, binding];

    /// <summary>Adds a binding from an XML template: a public method or property by its name, which gets the event's
    /// argument, or none. The target is an object, or a component of a type in <see cref="ComponentNames"/>.</summary>
    public void Bind(object target, string operation) =>
        Add(Adapt(RequireFound(
            NamedOperation.FindByArgumentType(RequireBindable(target), operation, ArgumentType), operation)));

    /// <summary>Adds a binding from an XML template that always gets this argument.</summary>
    public void Bind(object target, string operation, object argument)
    {
        var call = RequireFound(NamedOperation.FindByArgument(RequireBindable(target), operation, argument), operation);
        Add(Adapt(_ => call()));
    }

    public void AddListener(THandler listener) => _listeners = [.. _listeners, listener];

    /// <summary>Removes the last listener that equals this one.</summary>
    public void RemoveListener(THandler listener)
    {
        var index = Array.LastIndexOf(_listeners, listener);
        if (index >= 0)
            _listeners = [.. _listeners[..index], .. _listeners[(index + 1)..]];
    }

    /// <summary>Removes all listeners. Bindings stay.</summary>
    public void RemoveAllListeners() => _listeners = [];

    public Action RaiseWith(ISceneEvent source)
    {
        var typedSource = (SceneEventBase<THandler>)source;
        var echo = Relay;
        typedSource.AddListener(echo);
        return () => typedSource.RemoveListener(echo);
    }

    IEnumerator IEnumerable.GetEnumerator() => _bindings.Concat(_listeners).GetEnumerator();

    void ISceneEvent.CopyBindings(ISceneEvent source, Func<Delegate, Delegate> change) =>
        _bindings = [.. ((SceneEventBase<THandler>)source)._bindings.Select(b => (THandler)change(b))];

    /// <summary>Calls all handlers, even if some throw. Then the first exception is thrown to the caller, and the
    /// others are logged.</summary>
    protected void Raise<TArgs>(TArgs args, Action<THandler, TArgs> call)
    {
        ExceptionDispatchInfo? first = null;
        Raise(_bindings, args, call, ref first);
        Raise(_listeners, args, call, ref first);
        first?.Throw();
    }

    private protected abstract Type? ArgumentType { get; }

    /// <summary>A handler for another event, by which this event is raised together with that one.</summary>
    private protected abstract THandler Relay { get; }

    /// <summary>Converts the call of a named method to a handler, which passes it the event's first argument, or
    /// null.</summary>
    private protected abstract THandler Adapt(Action<object?> operation);

    private static object RequireBindable(object target) =>
        target is SceneObject || ComponentNames.Has(target.GetType())
            ? target
            : throw new ArgumentException($"{target.GetType().Name} can't be bound by name.");

    private static T RequireFound<T>(T? found, string operation) where T : class =>
        found ?? throw new ArgumentException(
            $"No public method or property \"{operation}\" takes this argument or none.");

    private static void Raise<TArgs>(
        THandler[] handlers, TArgs args, Action<THandler, TArgs> call, ref ExceptionDispatchInfo? first)
    {
        foreach (var handler in handlers)
        {
            if (handler.Target is Component { Exists: false } or SceneObject { Exists: false })
                continue;
            try
            {
                call(handler, args);
            }
            catch (Exception error)
            {
                if (first is null)
                    first = ExceptionDispatchInfo.Capture(error);
                else
                    LogOutput.WriteException(error, handler.Target?.ToString());
            }
        }
    }
}
