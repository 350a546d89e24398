namespace Modules.Init;

/// A scene's singleton that is also a service: whoever asks for it gets it once it has started.
public abstract class SingletonServiceBehaviour<T> : SingletonBehaviourBase<T> where T : SingletonServiceBehaviour<T>
{
    private static readonly Promise<T> ReadyPromise = new();

    public static Promise<T> Service => ServiceManager.Get<T>();

    internal static Promise<T> InternalReadyPromiseForServiceManager => ReadyPromise;

    public static void GetService(Action<T> callback) => Service.Then(callback);

    protected override void OnStart() => ReadyPromise.TryResolve((T)this);
}
