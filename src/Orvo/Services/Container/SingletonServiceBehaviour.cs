namespace Modules.Init;

/// <summary>A singleton of the scene that is also a service, which is available once it has started.</summary>
public abstract class SingletonServiceBehaviour<T> : SingletonBehaviourBase<T> where T : SingletonServiceBehaviour<T>
{
    public static Promise<T> Service => ServiceManager.Get<T>();

    internal static Promise<T> InternalReadyPromiseForServiceManager => Stage.GetState<State>().Promise;

    public static void GetService(Action<T> callback) => Service.Then(callback);

    protected override void OnStart() => InternalReadyPromiseForServiceManager.TryResolve((T)this);

    private sealed class State
    {
        public Promise<T> Promise { get; } = new();
    }
}
