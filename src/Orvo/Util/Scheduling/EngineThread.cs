namespace Orvo.Core;

/// A simpler way to the main thread. An action that fails takes the rest of its batch along: who posts catches.
public sealed class EngineThread : BasicBehaviour
{
    private static readonly ActionQueue UpdateQueue = new();
    private static readonly ActionQueue LateQueue = new();
    private static readonly ActionQueue FixedQueue = new();
    private static EngineThread? _instance;

    private sealed class ActionQueue
    {
        private readonly List<Action> _pending = [];
        private readonly List<Action> _running = [];
        private volatile bool _isEmpty = true;

        public void Add(Action action)
        {
            ArgumentNullException.ThrowIfNull(action);
            lock (_pending)
            {
                _pending.Add(action);
                _isEmpty = false;
            }
        }

        public void Run()
        {
            if (_isEmpty)
                return;
            _running.Clear();
            lock (_pending)
            {
                _running.AddRange(_pending);
                _pending.Clear();
                _isEmpty = true;
            }

            foreach (var action in _running)
                action();
        }
    }

    /// Makes the object that runs the queues, unless there is one.
    public static void Begin()
    {
        if (_instance.IsAlive())
            return;
        _instance = new EngineThread();
        Stage.Running.Scenes.Lasting.Add(new SceneObject("MainThreadExecuter") { _instance });
    }

    /// An action that posts this one whenever it is invoked.
    public static Action Action(Action action) => () => ExecuteInUpdate(action);

    public static Action<T> Action<T>(Action<T> action) => value => ExecuteInUpdate(() => action(value));

    public static void ExecuteCoroutine(IEnumerator<Wait> routine)
    {
        if (_instance.OrNone() is { } executer)
            ExecuteInUpdate(() => executer.StartRoutine(routine));
    }

    public static void ExecuteInUpdate(Action action) => UpdateQueue.Add(action);

    public static void ExecuteInLateUpdate(Action action) => LateQueue.Add(action);

    public static void ExecuteInFixedUpdate(Action action) => FixedQueue.Add(action);

    protected override void UpdateStep() => UpdateQueue.Run();

    protected override void LateStep() => LateQueue.Run();

    protected override void FixedStep() => FixedQueue.Run();

    protected override void DisableStep()
    {
        if (_instance == this)
            _instance = null;
    }
}
