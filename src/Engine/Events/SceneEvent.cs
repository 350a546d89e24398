namespace Engine;

/// <summary>An event without arguments. Handlers are added by initialisers, by code, or by name from an XML
/// template.</summary>
public class SceneEvent : SceneEventBase<Action>
{
    public void Raise() => Raise(0, static (handler, _) => handler());

    private protected override Type? ArgumentType => null;

    private protected override Action Relay => Raise;

    private protected override Action Adapt(Action<object?> operation) => () => operation(null);
}

/// <summary>An event with one argument.</summary>
public class SceneEvent<T> : SceneEventBase<Action<T>>
{
    public void Raise(T argument) => Raise(argument, static (handler, a) => handler(a));

    private protected override Type ArgumentType => typeof(T);

    private protected override Action<T> Relay => Raise;

    private protected override Action<T> Adapt(Action<object?> operation) => argument => operation(argument);
}

/// <summary>An event with two arguments. A method that is bound by name gets only the first.</summary>
public class SceneEvent<T1, T2> : SceneEventBase<Action<T1, T2>>
{
    public void Raise(T1 first, T2 second) => Raise((first, second), static (handler, a) => handler(a.first, a.second));

    private protected override Type ArgumentType => typeof(T1);

    private protected override Action<T1, T2> Relay => Raise;

    private protected override Action<T1, T2> Adapt(Action<object?> operation) => (first, _) => operation(first);
}
