namespace Engine;

/// <summary>How long a host may sleep. While nothing moves, sounds or listens, frames come only to see whether anything
/// is due, or at once for whoever stirs.</summary>
internal sealed class FramePacing(Stage stage)
{
    /// <summary>Scaled time would lose what is longer than its longest step.</summary>
    private const double MaxSleepSeconds = 0.095;

    /// <summary>What somebody has asked for may take a few steps, each of which waits for a frame.</summary>
    private const double AwakeAfterRequestSeconds = 0.3;

    /// <summary>What moves does so in each frame. A cursor that blinks needs no more than one.</summary>
    private const double AwakeAfterMovementSeconds = 0.04;

    /// <summary>Beats may be as far apart, and whoever counts them has to be in time.</summary>
    private const double MaxBeatSeconds = 2;

    private const double FrameTime = 1 / 60.0;

    private int _isFrameRequested = 1;
    private bool _hasSlept;
    private double _isBusyUntil;

    /// <summary>Ends the host's sleep. Called from any thread.</summary>
    public Action? WakeHost { get; set; }

    public bool IsFrameRequested => Volatile.Read(ref _isFrameRequested) != 0;

    /// <summary>From any thread: something waits for the next frame.</summary>
    public void RequestFrame()
    {
        if (Interlocked.Exchange(ref _isFrameRequested, 1) == 0)
            WakeHost?.Invoke();
    }

    /// <summary>Everything that has stirred until now has its frame. True if the host has slept before it.</summary>
    public bool BeginFrame()
    {
        if (Interlocked.Exchange(ref _isFrameRequested, 0) != 0)
            _isBusyUntil = stage.Clock.RealTime + AwakeAfterRequestSeconds;
        var hasSlept = _hasSlept;
        _hasSlept = false;
        return hasSlept;
    }

    /// <summary>The seconds for which the host sleeps from now on unless somebody stirs; 0 while the frames go
    /// on.</summary>
    public double FindSleepSeconds()
    {
        var now = stage.Clock.UnscaledTime;
        if (IsMoving)
            _isBusyUntil = Math.Max(_isBusyUntil, now + AwakeAfterMovementSeconds);
        var due = Math.Min(stage.Delays.SecondsUntilNext(stage.Clock), stage.Routines.SecondsUntilNext(stage.Clock));
        _hasSlept = now >= _isBusyUntil && due > FrameTime;
        return _hasSlept ? Math.Min(MaxSleepSeconds, due) : 0;
    }

    private bool IsMoving => stage.IsHurried || stage.Renderer.Changed.Count > 0 || stage.Tweens.IsAnyPlaying
        || stage.Mixer.HasSounded(MaxBeatSeconds) || stage.IsListening || stage.Pointers.IsAnyDown;
}
