namespace Orvo.Core;

/// <summary>Runs actions on the main thread. An action that throws also stops the others of its frame, so callers have
/// to catch exceptions.</summary>
public sealed class EngineThread : BasicBehaviour
{
    private static State Own => Stage.GetState<State>();

    private sealed class State
    {
        public ActionQueue Update { get; } = new();
        public ActionQueue LateUpdate { get; } = new();
        public ActionQueue Fixed { get; } = new();
        public EngineThread? Executer { get; set; }
    }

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

            Stage.Current?.RequestFrame();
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

    /// <summary>Creates the object that runs the queues, unless it exists.</summary>
    public static void Begin()
    {
        if (Own.Executer.IsAlive())
            return;
        Own.Executer = new();
        Stage.Running.Scenes.Persistent.Add(new SceneObject("MainThreadExecuter") { Own.Executer });
    }

    /// <summary>Returns an action that runs this one on the main thread.</summary>
    public static Action Action(Action action) => () => ExecuteInUpdate(action);

    public static Action<T> Action<T>(Action<T> action) => value => ExecuteInUpdate(() => action(value));

    public static void ExecuteCoroutine(IEnumerator<Wait> routine)
    {
        if (Own.Executer.OrNull() is { } executer)
            ExecuteInUpdate(() => executer.StartRoutine(routine));
    }

    public static void ExecuteInUpdate(Action action) => Own.Update.Add(action);

    public static void ExecuteInLateUpdate(Action action) => Own.LateUpdate.Add(action);

    public static void ExecuteInFixedUpdate(Action action) => Own.Fixed.Add(action);

    protected override void StartStep() => Object.MakePersistent();

    protected override void UpdateStep() => Own.Update.Run();

    protected override void LateStep() => Own.LateUpdate.Run();

    protected override void FixedStep() => Own.Fixed.Run();

    protected override void DisableStep()
    {
        if (Own.Executer == this)
            Own.Executer = null;
    }
}
