namespace Modules.Init;

/// A scene's singleton that is also a service: whoever asks for it gets it once it has started.
public abstract class SingletonServiceBehaviour<T> : SingletonBehaviourBase<T> where T : SingletonServiceBehaviour<T>
{
    public static Promise<T> Service => ServiceManager.Get<T>();

    internal static Promise<T> InternalReadyPromiseForServiceManager => Stage.Of<Readiness>().Promise;

    public static void GetService(Action<T> callback) => Service.Then(callback);

    protected override void OnStart() => InternalReadyPromiseForServiceManager.TryResolve((T)this);

    /// Nobody may wait for one that is gone.
    protected override void DestroyStep()
    {
        base.DestroyStep();
        if (RegisteredInstance is null)
            Stage.Of<Readiness>().Promise = new();
    }

    private sealed class Readiness
    {
        public Promise<T> Promise { get; set; } = new();
    }
}
