namespace Modules.Init;

/// <summary>A scene's singleton that is also a service: whoever asks for it gets it once it has started.</summary>
public abstract class SingletonServiceBehaviour<T> : SingletonBehaviourBase<T> where T : SingletonServiceBehaviour<T>
{
    public static Promise<T> Service => ServiceManager.Get<T>();

    internal static Promise<T> InternalReadyPromiseForServiceManager => Stage.GetState<State>().Promise;

    public static void GetService(Action<T> callback) => Service.Then(callback);

    protected override void OnStart() => InternalReadyPromiseForServiceManager.TryResolve((T)this);

    /// <summary>Nobody may wait for one that is gone.</summary>
    protected override void DestroyStep()
    {
        base.DestroyStep();
        if (RegisteredInstance is null)
            Stage.GetState<State>().Promise = new();
    }

    private sealed class State
    {
        public Promise<T> Promise { get; set; } = new();
    }
}
