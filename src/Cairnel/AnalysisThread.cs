namespace Cairnel;

/// One thread does the arithmetic of all instances. Samples wait for it in a queue. Instances are started and stopped
/// on it too, so that one that was stopped is sure to be at rest. Where everything is analysed at once, whoever calls
/// does all that itself.
internal static class AnalysisThread
{
    private static readonly object s_gate = new();
    private static readonly List<AudioComponent> s_running = [];
    private static readonly Queue<Action> s_orders = [];
    private static readonly float[] s_waiting = new float[SampleInput.Rate];

    /// More than a device or a frame brings at once, so that it is taken in one go.
    private static readonly float[] s_taken = new float[1024];

    private static int s_first, s_count;
    private static volatile bool s_needed;
    private static Thread? s_thread;

    /// Whether anything listens.
    public static bool IsNeeded => s_needed;

    public static void Start(AudioComponent component) => Order(() =>
    {
        if (s_running.Contains(component))
            return;
        s_running.Add(component);
        s_needed = true;
        Guard(component.Begin);
    });

    public static void Stop(AudioComponent component) => Order(() =>
    {
        if (!s_running.Remove(component))
            return;
        s_needed = s_running.Count > 0;
        Guard(component.End);
    });

    public static void Write(ReadOnlySpan<float> samples)
    {
        if (!s_needed)
            return;
        if (SampleInput.AnalysesAtOnce)
        {
            Hear(samples);
            return;
        }

        lock (s_gate)
        {
            foreach (var sample in samples)
            {
                if (s_count == s_waiting.Length)
                {
                    Errors.Report("The analysis is a second behind and leaves that second out");
                    s_count = 0;
                }
                s_waiting[(s_first + s_count++) % s_waiting.Length] = sample;
            }
            Monitor.PulseAll(s_gate);
        }
    }

    /// Has something done on the thread and returns when it is done.
    private static void Order(Action order)
    {
        var before = s_needed;
        if (SampleInput.AnalysesAtOnce || Thread.CurrentThread == s_thread)
            order();
        else
            OrderAndWait(order);
        if (s_needed != before)
            SampleInput.RaiseWanted(s_needed);
    }

    private static void OrderAndWait(Action order)
    {
        lock (s_gate)
        {
            if (s_thread is null)
            {
                s_thread = new Thread(Run) { IsBackground = true, Name = "Cairnel" };
                s_thread.Start();
            }
            var done = false;
            s_orders.Enqueue(() =>
            {
                order();
                lock (s_gate)
                {
                    done = true;
                    Monitor.PulseAll(s_gate);
                }
            });
            Monitor.PulseAll(s_gate);
            while (!done)
                Monitor.Wait(s_gate);
        }
    }

    private static void Run()
    {
        while (true)
        {
            Action? order;
            var count = 0;
            lock (s_gate)
            {
                while (s_orders.Count == 0 && s_count == 0)
                    Monitor.Wait(s_gate);
                if (!s_orders.TryDequeue(out order))
                    count = Take();
            }
            order?.Invoke();
            if (count > 0)
                Hear(s_taken.AsSpan(0, count));
        }
    }

    private static void Hear(ReadOnlySpan<float> samples)
    {
        // Backwards, since an instance may be stopped by its own callback.
        for (var i = s_running.Count - 1; i >= 0; i--)
        {
            try
            {
                s_running[i].Hear(samples);
            }
            catch (Exception error)
            {
                Errors.Report(error.ToString());
            }
        }
    }

    private static int Take()
    {
        var count = Math.Min(s_count, s_taken.Length);
        for (var i = 0; i < count; i++)
            s_taken[i] = s_waiting[(s_first + i) % s_waiting.Length];
        s_first = (s_first + count) % s_waiting.Length;
        s_count -= count;
        return count;
    }

    private static void Guard(Action action)
    {
        try
        {
            action();
        }
        catch (Exception error)
        {
            Errors.Report(error.ToString());
        }
    }
}
