namespace Engine;

/// <summary>Asks the system for its sound devices on a thread of its own. A server that hangs answers nobody, and the
/// window waits no longer for it than a picture may stand still.</summary>
internal sealed class SoundThread
{
    /// <summary>In milliseconds; longer than a sound device takes to open or to close.</summary>
    private const int MaxWaitMilliseconds = 200;

    private Task _running = Task.CompletedTask;

    /// <summary>The last question took too long, and whoever asked has gone on without the answer.</summary>
    public bool IsLate { get; private set; }

    /// <summary>False if there is no answer yet. Until it comes no other question is put.</summary>
    public bool TryRun(Action question)
    {
        if (!Wait())
            return false;
        Begin(question);
        return Wait();
    }

    /// <summary>Doesn't wait for the answer.</summary>
    public void Begin(Action question)
    {
        if (_running.IsCompleted)
            _running = Task.Factory.StartNew(() => Try(question), TaskCreationOptions.LongRunning);
    }

    /// <summary>True once, when an answer that was late has come.</summary>
    public bool HasCaughtUp()
    {
        if (!IsLate || !_running.IsCompleted)
            return false;
        IsLate = false;
        return true;
    }

    private static void Try(Action question)
    {
        try
        {
            question();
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
