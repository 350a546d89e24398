namespace Orvo.Core;

/// <summary>Runs actions from any thread on the main thread. They have to catch their exceptions: if one throws, the
/// others of its frame are lost. With <see cref="EngineFirst"/> and <see cref="EngineLast"/> they still run.</summary>
public sealed class EngineThread : BasicBehaviour
{
    private static State Current => Stage.GetState<State>();

    private sealed class State
    {
        public ActionQueue Update { get; } = new();
        public ActionQueue LateUpdate { get; } = new();
        public ActionQueue Fixed { get; } = new();
        public EngineThread? Executer { get; set; }
    }

    /// <summary>The actions for one step of the frame. Those that are added while others run wait for the next
    /// frame.</summary>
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
        if (Current.Executer.IsAlive())
            return;
        Current.Executer = new();
        Stage.Running.Scenes.Persistent.Add(new SceneObject("MainThreadExecuter") { Current.Executer });
    }

    /// <summary>Returns an action that can be called from any thread, and runs this one on the main thread.</summary>
    public static Action Action(Action action) => () => ExecuteInUpdate(action);

    public static Action<T> Action<T>(Action<T> action) => value => ExecuteInUpdate(() => action(value));

    /// <summary>Starts a routine from any thread. Does nothing before <see cref="Begin"/>.</summary>
    public static void ExecuteCoroutine(IEnumerator<Wait> routine)
    {
        if (Current.Executer.OrNull() is { } executer)
            ExecuteInUpdate(() => executer.StartRoutine(routine));
    }

    public static void ExecuteInUpdate(Action action) => Current.Update.Add(action);

    public static void ExecuteInLateUpdate(Action action) => Current.LateUpdate.Add(action);

    public static void ExecuteInFixedUpdate(Action action) => Current.Fixed.Add(action);

    protected override void StartStep() => Object.MakePersistent();

    protected override void UpdateStep() => Current.Update.Run();

    protected override void LateStep() => Current.LateUpdate.Run();

    protected override void EarlyStep() => Current.Fixed.Run();

    protected override void DisableStep()
    {
        if (Current.Executer == this)
            Current.Executer = null;
    }
}
