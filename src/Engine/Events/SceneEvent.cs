namespace Engine;

public class SceneEvent : SceneEventBase<Action>
{
    public void Raise() => Raise(0, static (handler, _) => handler());
}

public class SceneEvent<T> : SceneEventBase<Action<T>>
{
    public void Raise(T argument) => Raise(argument, static (handler, a) => handler(a));
}

public class SceneEvent<T1, T2> : SceneEventBase<Action<T1, T2>>
{
    public void Raise(T1 first, T2 second) => Raise((first, second), static (handler, a) => handler(a.first, a.second));
}
