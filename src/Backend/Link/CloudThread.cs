using System.Diagnostics;

namespace Backend;

/// <summary>The one thread that all of a device's state belongs to, or all of the cloud's. It does what it is asked in
/// order, and in between looks whether others have written: often while something goes on, and rarely enough to cost
/// nothing while nothing does. Whatever awaits something on this thread goes on here.</summary>
internal sealed class CloudThread : SynchronizationContext
{
    private const int LookMilliseconds = 16;
    private const int QuietLookMilliseconds = 50;
    private const int QuietAfterMilliseconds = 2000;
    private const int RareLookMilliseconds = 100;
    private const int RareAfterMilliseconds = 20_000;

    private readonly object _gate = new();
    private readonly Queue<Action> _jobs = [];
    private readonly Func<bool>? _look;
    private readonly Thread _thread;
    private bool _isClosed;

    /// <param name="look">Looks for what others have written, and tells whether there was something. None if they tell
    /// it by themselves.</param>
    public CloudThread(Func<bool>? look = null)
    {
        _look = look;
        _thread = new Thread(Work) { Name = "Cloud", IsBackground = true };
    }

    public void Start() => _thread.Start();

    public override void Post(SendOrPostCallback d, object? state) => Add(() => d(state));

    /// <summary>False once the thread was closed: the job will not be done.</summary>
    public bool Add(Action job)
    {
        lock (_gate)
        {
            if (_isClosed)
                return false;
            _jobs.Enqueue(job);
            Monitor.Pulse(_gate);
            return true;
        }
    }

    /// <summary>Ends after everything that was asked is done; false if that takes longer than a user would
    /// wait.</summary>
    public bool Close()
    {
        lock (_gate)
        {
            _isClosed = true;
            Monitor.Pulse(_gate);
        }

        return _thread.Join(TimeSpan.FromSeconds(2));
    }

    private void Work()
    {
        SetSynchronizationContext(this);
        long nextLook = 0, lastActive = 0;
        while (Next(nextLook, out var job))
        {
            Do(job);
            var now = Environment.TickCount64;
            if (job is not null)
                lastActive = now;
            // A wait for the time to look may end a moment early; another one for the rest would cost as much again.
            if (job is not null && now < nextLook || _look is null)
                continue;
            if (_look())
                lastActive = now;
            nextLook = now + (now - lastActive) switch
            {
                < QuietAfterMilliseconds => LookMilliseconds,
                < RareAfterMilliseconds => QuietLookMilliseconds,
                _ => RareLookMilliseconds,
            };
        }
    }

    /// <summary>One that fails must not end the others, and the process with them.</summary>
    private static void Do(Action? job)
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

    /// <summary>Waits for a job or for the time to look. False when there will be no more.</summary>
    private bool Next(long nextLook, out Action? job)
    {
        lock (_gate)
        {
            var wait = _look is null ? Timeout.Infinite : (int)Math.Max(0, nextLook - Environment.TickCount64);
            if (_jobs.Count == 0 && wait != 0 && !_isClosed)
                Monitor.Wait(_gate, wait);
            return _jobs.TryDequeue(out job) || !_isClosed;
        }
    }
}
