namespace Cairnel;

/// <summary>Runs all components on one background thread, for which samples wait in a queue. Components are also
/// started and stopped on that thread, so that a stopped one is certainly idle. With <see
/// cref="SampleInput.IsSynchronous"/>, the caller's thread does all of this.</summary>
internal static class AnalysisThread
{
    private static readonly object SyncRoot = new();
    private static readonly List<AudioComponent> RunningComponents = [];
    private static readonly Queue<Action> Actions = [];

    /// <summary>A ring buffer of one second, with the samples that weren't analysed yet.</summary>
    private static readonly float[] PendingSamples = new float[SampleInput.Rate];

    /// <summary>Receives the samples that are analysed next. It is larger than what a device or a frame delivers at
    /// once.</summary>
    private static readonly float[] Batch = new float[1024];

    private static int _pendingStart;
    private static int _pendingCount;
    private static bool _isBehind;
    private static volatile bool _isNeeded;
    private static Thread? _thread;

    public static void Start(AudioComponent component) => Invoke(() =>
    {
        if (RunningComponents.Contains(component))
            return;
        RunningComponents.Add(component);
        _isNeeded = true;
        InvokeSafely(component.Begin);
    });

    public static void Stop(AudioComponent component) => Invoke(() =>
    {
        if (!RunningComponents.Remove(component))
            return;
        _isNeeded = RunningComponents.Count > 0;
        // The next component must not hear what was left.
        if (!_isNeeded)
        {
            lock (SyncRoot)
                _pendingCount = 0;
        }

        InvokeSafely(component.End);
    });

    /// <summary>Passes samples to all running components: at once if the caller's thread analyses them, otherwise
    /// through the queue.</summary>
    public static void Write(ReadOnlySpan<float> samples)
    {
        if (!_isNeeded)
            return;
        if (SampleInput.IsSynchronous)
        {
            Process(samples);
            return;
        }

        lock (SyncRoot)
        {
            foreach (var sample in samples)
            {
                if (_pendingCount == PendingSamples.Length)
                {
                    if (!_isBehind)
                        ErrorReporter.Report("The analysis is a second behind and leaves that second out");
                    _isBehind = true;
                    _pendingCount = 0;
                }
                PendingSamples[(_pendingStart + _pendingCount++) % PendingSamples.Length] = sample;
            }
            Monitor.PulseAll(SyncRoot);
        }
    }

    /// <summary>Runs an action on the thread, and returns when it is done.</summary>
    private static void Invoke(Action action)
    {
        var before = _isNeeded;
        if (SampleInput.IsSynchronous || Thread.CurrentThread == _thread)
            action();
        else
            InvokeAndWait(action);
        if (_isNeeded != before)
            SampleInput.RaiseWanted(_isNeeded);
    }

    private static void InvokeAndWait(Action action)
    {
        lock (SyncRoot)
        {
            if (_thread is null)
            {
                _thread = new Thread(Run) { IsBackground = true, Name = "Cairnel" };
                _thread.Start();
            }
            var done = false;
            Actions.Enqueue(() =>
            {
                action();
                lock (SyncRoot)
                {
                    done = true;
                    Monitor.PulseAll(SyncRoot);
                }
            });
            Monitor.PulseAll(SyncRoot);
            while (!done)
                Monitor.Wait(SyncRoot);
        }
    }

    private static void Run()
    {
        while (true)
        {
            Action? action;
            var count = 0;
            lock (SyncRoot)
            {
                while (Actions.Count == 0 && _pendingCount == 0)
                {
                    _isBehind = false;
                    Monitor.Wait(SyncRoot);
                }
                if (!Actions.TryDequeue(out action))
                    count = Dequeue();
            }
            action?.Invoke();
            if (count > 0)
                Process(Batch.AsSpan(0, count));
        }
    }

    private static void Process(ReadOnlySpan<float> samples)
    {
        // Backwards, since a component may be stopped by its own callback.
        for (var i = RunningComponents.Count - 1; i >= 0; i--)
        {
            try
            {
                RunningComponents[i].Process(samples);
            }
            catch (Exception error)
            {
                ErrorReporter.Report(error.ToString());
            }
        }
    }

    private static int Dequeue()
    {
        var count = Math.Min(_pendingCount, Batch.Length);
        for (var i = 0; i < count; i++)
            Batch[i] = PendingSamples[(_pendingStart + i) % PendingSamples.Length];
        _pendingStart = (_pendingStart + count) % PendingSamples.Length;
        _pendingCount -= count;
        return count;
    }

    private static void InvokeSafely(Action action)
    {
        try
        {
            action();
        }
        catch (Exception error)
        {
            ErrorReporter.Report(error.ToString());
        }
    }
}
