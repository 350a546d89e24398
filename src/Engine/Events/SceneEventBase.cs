using System.Collections;
using System.Runtime.ExceptionServices;

namespace Engine;

/// <summary>What events share, whatever their arguments: bindings authored with the scene, then listeners from code.
/// The lists are replaced, never changed, so raising walks a snapshot.</summary>
public abstract class SceneEventBase<THandler> : IEnumerable, ISceneEvent, IBindable where THandler : Delegate
{
    private THandler[] _bindings = [];
    private THandler[] _listeners = [];

    /// <summary>How many would hear the event now.</summary>
    public int Count => _bindings.Length + _listeners.Length;

    /// <summary>Authors a binding, in an initialiser: `Clicked = { card.Choose }`.</summary>
    public void Add(THandler binding) => _bindings = [.. _bindings, binding];

    /// <summary>Authors a binding as documents write it: a public method or property by its name, which gets the
    /// event's argument or none. The target is an object, or a component whose type documents may name.</summary>
    public void Bind(object target, string operation) =>
        Add(Adapt(Require(NamedOperation.Find(Open(target), operation, Argument), operation)));

    /// <summary>The same with an argument that never changes.</summary>
    public void Bind(object target, string operation, object argument)
    {
        var call = Require(NamedOperation.FindFor(Open(target), operation, argument), operation);
        Add(Adapt(_ => call()));
    }

    public void AddListener(THandler listener) => _listeners = [.. _listeners, listener];

    /// <summary>Takes away the last listener that equals this one.</summary>
    public void RemoveListener(THandler listener)
    {
        var at = Array.LastIndexOf(_listeners, listener);
        if (at >= 0)
            _listeners = [.. _listeners[..at], .. _listeners[(at + 1)..]];
    }

    /// <summary>Takes away all that code has added; authored bindings stay.</summary>
    public void RemoveAllListeners() => _listeners = [];

    public Action Follow(ISceneEvent other)
    {
        var followed = (SceneEventBase<THandler>)other;
        var echo = Echo;
        followed.AddListener(echo);
        return () => followed.RemoveListener(echo);
    }

    IEnumerator IEnumerable.GetEnumerator() => _bindings.Concat(_listeners).GetEnumerator();

    void ISceneEvent.TakeBindings(ISceneEvent other, Func<Delegate, Delegate> change) =>
        _bindings = [.. ((SceneEventBase<THandler>)other)._bindings.Select(b => (THandler)change(b))];

    /// <summary>Calls everybody; then the first exception reaches the raiser, and the others the log.</summary>
    protected void Raise<TArgs>(TArgs args, Action<THandler, TArgs> call)
    {
        ExceptionDispatchInfo? first = null;
        Raise(_bindings, args, call, ref first);
        Raise(_listeners, args, call, ref first);
        first?.Throw();
    }

    private protected abstract Type? Argument { get; }

    /// <summary>Raises this event.</summary>
    private protected abstract THandler Echo { get; }

    private protected abstract THandler Adapt(Action<object?> operation);

    private static object Open(object target) =>
        target is SceneObject || ComponentNames.Has(target.GetType())
            ? target
            : throw new ArgumentException($"{target.GetType().Name} can't be bound by name.");

    private static T Require<T>(T? found, string operation) where T : class =>
        found ?? throw new ArgumentException($"There is no operation \"{operation}\" that can be bound so.");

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
