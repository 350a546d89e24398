namespace Orvo.Core;

/// <summary>Runs routines and delayed actions for code without a behaviour of its own. They continue when the scene
/// changes.</summary>
public static class CoroutineHost
{
    public sealed class CoroutineHostBehaviour : BasicBehaviour;

    public static CoroutineHostBehaviour Instance
    {
        get
        {
            var state = Stage.GetState<State>();
            if (state.Host.IsAlive())
                return state.Host;
            state.Host = new();
            Stage.Running.Scenes.Persistent.Add(new SceneObject("CoroutineHost") { state.Host });
            return state.Host;
        }
    }

    public static Routine StartCoroutine(IEnumerator<Wait> routine) => Instance.StartRoutine(routine);

    /// <summary>Starts a routine. An exception ends it, and is passed to the callback.</summary>
    public static Routine StartCoroutine(IEnumerator<Wait> routine, Action<Exception> onError) =>
        Instance.StartRoutine(CatchErrors(routine, onError));

    public static void StopCoroutine(Routine routine) => routine.Stop();

    /// <summary>Runs an action after a delay in seconds, which follows the time scale.</summary>
    public static Routine InvokeDelayed(float delay, Action action) => StartCoroutine(RunDelayed(delay, action));

    /// <summary>Returns a promise that resolves after a delay in seconds, which follows the time scale.</summary>
    public static Promise DelayPromise(float delay)
    {
        Promise promise = new();
        InvokeDelayed(delay, promise.Resolve);
        return promise;
    }

    public static Promise<T> DelayPromise<T>(float delay, T result)
    {
        Promise<T> promise = new();
        InvokeDelayed(delay, () => promise.Resolve(result));
        return promise;
    }

    private static IEnumerator<Wait> RunDelayed(float delay, Action action)
    {
        yield return Wait.Seconds(delay);
        action();
    }

    private static IEnumerator<Wait> CatchErrors(IEnumerator<Wait> routine, Action<Exception> onError)
    {
        while (true)
        {
            try
            {
                if (!routine.MoveNext())
                    yield break;
            }
            catch (Exception error)
            {
                onError(error);
                yield break;
            }

            yield return routine.Current;
        }
    }

    private sealed class State
    {
        public CoroutineHostBehaviour? Host { get; set; }
    }
}
