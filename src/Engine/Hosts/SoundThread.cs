namespace Engine;

/// <summary>Runs calls to the sound server on a thread of its own. If the server hangs, the window continues after a
/// short wait.</summary>
internal sealed class SoundThread
{
    /// <summary>The maximum wait for a call. It is longer than a sound device takes to open or to close.</summary>
    private const int MaxWaitMilliseconds = 200;

    private Task _running = Task.CompletedTask;

    /// <summary>Whether the latest call took too long, and its caller has continued without the result.</summary>
    public bool IsLate { get; private set; }

    /// <summary>Runs a call and waits for it. Returns false if it isn't done in time, or if an earlier one isn't done
    /// yet.</summary>
    public bool TryRun(Action call)
    {
        if (!Wait())
            return false;
        StartUnlessBusy(call);
        return Wait();
    }

    /// <summary>Runs a call without waiting for it, unless another one is still running.</summary>
    public void StartUnlessBusy(Action call)
    {
        if (_running.IsCompleted)
            _running = Task.Factory.StartNew(() => RunAndLogErrors(call), TaskCreationOptions.LongRunning);
    }

    /// <summary>Allows new calls once a late one is done. Returns true if this was the case.</summary>
    public bool TryCatchUp()
    {
        if (!IsLate || !_running.IsCompleted)
            return false;
        IsLate = false;
        return true;
    }

    private static void RunAndLogErrors(Action call)
    {
        try
        {
            call();
        }
        catch (Exception error)
        {
            LogOutput.WriteException(error, "Sound");
        }
    }

    private bool Wait()
    {
        if (!IsLate && !_running.Wait(MaxWaitMilliseconds))
            IsLate = true;
        return !IsLate;
    }
}
