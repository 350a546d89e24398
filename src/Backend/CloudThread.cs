namespace Backend;

/// <summary>The single thread to which the state of a device or of the cloud belongs. It runs jobs in order, and polls
/// for commits of other processes in between: less often the longer nothing happens. After an await, code continues on
/// this thread.</summary>
internal sealed class CloudThread : SynchronizationContext
{
    private const int PollMilliseconds = 16;
    private const int IdlePollMilliseconds = 50;
    private const int IdleAfterMilliseconds = 2000;
    private const int SlowPollMilliseconds = 100;
    private const int SlowAfterMilliseconds = 20_000;

    private readonly object _lock = new();
    private readonly Queue<Action> _jobs = [];
    private readonly Func<bool>? _poll;
    private readonly Thread _thread;
    private bool _isClosed;

    /// <param name="poll">Polls for commits of other processes, and returns whether there were any. Null without
    /// polling.</param>
    public CloudThread(Func<bool>? poll = null)
    {
        _poll = poll;
        _thread = new Thread(RunJobs) { Name = "Cloud", IsBackground = true };
    }

    public void Start() => _thread.Start();

    public override void Post(SendOrPostCallback d, object? state) => Enqueue(() => d(state));

    /// <summary>Adds a job from any thread. Returns false if the thread was closed, and the job won't run.</summary>
    public bool Enqueue(Action job)
    {
        lock (_lock)
        {
            if (_isClosed)
                return false;
            _jobs.Enqueue(job);
            Monitor.Pulse(_lock);
            return true;
        }
    }

    /// <summary>Ends the thread after all jobs. Returns false if that takes longer than two seconds.</summary>
    public bool Close()
    {
        lock (_lock)
        {
            _isClosed = true;
            Monitor.Pulse(_lock);
        }

        return _thread.Join(TimeSpan.FromSeconds(2));
    }

    private void RunJobs()
    {
        SetSynchronizationContext(this);
        long nextPoll = 0, lastActive = 0;
        while (WaitForJob(nextPoll, out var job))
        {
            RunJob(job);
            var now = Environment.TickCount64;
            if (job is not null)
                lastActive = now;
            // Poll even if the wait has ended a moment early: another wait would take as much time.
            if ((job is not null && now < nextPoll) || _poll is null)
                continue;
            if (_poll())
                lastActive = now;
            nextPoll = now + (now - lastActive) switch
            {
                < IdleAfterMilliseconds => PollMilliseconds,
                < SlowAfterMilliseconds => IdlePollMilliseconds,
                _ => SlowPollMilliseconds,
            };
        }
    }

    /// <summary>Runs a job and logs its exception, which would end the process otherwise.</summary>
    private static void RunJob(Action? job)
    {
        try
        {
            job?.Invoke();
        }
        catch (Exception error)
        {
            LogOutput.WriteException(error, "Cloud");
        }
    }

    /// <summary>Waits for a job, or until it is time to poll. Returns false once the thread was closed and all jobs
    /// have run.</summary>
    private bool WaitForJob(long nextPoll, out Action? job)
    {
        lock (_lock)
        {
            var wait = _poll is null ? Timeout.Infinite : (int)Math.Max(0, nextPoll - Environment.TickCount64);
            if (_jobs.Count == 0 && wait != 0 && !_isClosed)
                Monitor.Wait(_lock, wait);
            return _jobs.TryDequeue(out job) || !_isClosed;
        }
    }
}
