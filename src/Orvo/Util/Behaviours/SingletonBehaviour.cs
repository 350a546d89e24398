namespace Orvo.Core;

/// <summary>A behaviour with a single instance, which stays when scenes are loaded. Further instances destroy their own
/// object.</summary>
public abstract class SingletonBehaviourBase<T> : BasicBehaviour where T : SingletonBehaviourBase<T>
{
    protected static T? RegisteredInstance
    {
        get => Stage.GetState<State>().Instance;
        private set => Stage.GetState<State>().Instance = value;
    }

    private sealed class State
    {
        public T? Instance { get; set; }
    }

    protected override void WakeStep()
    {
        if (RegisteredInstance.IsAlive() && RegisteredInstance != this)
        {
            Object.Destroy();
            return;
        }

        RegisteredInstance = (T)this;
        OnAwake();
    }

    protected override void StartStep()
    {
        Object.MakePersistent();
        OnStart();
    }

    protected override void DestroyStep()
    {
        if (RegisteredInstance == this)
            RegisteredInstance = null;
    }

    protected virtual void OnAwake() { }

    protected virtual void OnStart() { }
}

/// <summary>A singleton that other code reads at any time, and that is null if the scene has none.</summary>
public abstract class SingletonBehaviour<T> : SingletonBehaviourBase<T> where T : SingletonBehaviour<T>
{
    public static T? Instance => RegisteredInstance.OrNull();
}

/// <summary>A singleton that other code waits for.</summary>
public abstract class SingletonPromiseBehaviour<T> : SingletonBehaviourBase<T> where T : SingletonPromiseBehaviour<T>
{
    /// <summary>Resolves with the first instance that starts.</summary>
    public static Promise<T> ReadyPromise => Stage.GetState<State>().Promise;

    protected override void OnStart() => ReadyPromise.TryResolve((T)this);

    private sealed class State
    {
        public Promise<T> Promise { get; } = new();
    }
}
