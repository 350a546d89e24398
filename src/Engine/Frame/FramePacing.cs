namespace Engine;

/// <summary>Decides how long the host may sleep between frames. While nothing moves, plays or records, frames only
/// check whether something is due, until one is requested.</summary>
internal sealed class FramePacing(Stage stage)
{
    /// <summary>The maximum time without a frame. It is less than <see cref="Clock.MaxDelta"/>, or scaled time would
    /// fall behind.</summary>
    private const double MaxSleepSeconds = 0.095;

    /// <summary>How long frames continue after a request, since it may take several steps that each wait for a
    /// frame.</summary>
    private const double AwakeAfterRequestSeconds = 0.3;

    /// <summary>How long frames continue after something has changed in the picture. Short, since a blinking cursor
    /// needs only one frame.</summary>
    private const double AwakeAfterMovementSeconds = 0.04;

    /// <summary>Frames continue for this long after a sound, so that whatever follows a slow beat is in time.</summary>
    private const double MaxBeatSeconds = 2;

    private const double FrameSeconds = 1 / 60.0;

    private int _isFrameRequested = 1;
    private bool _hasSlept;
    private double _busyUntil;

    /// <summary>Ends the host's sleep between two frames. Called from any thread.</summary>
    public Action? WakeHost { get; set; }

    public bool IsFrameRequested => Volatile.Read(ref _isFrameRequested) != 0;

    /// <summary>Wakes the host for a frame. Can be called from any thread.</summary>
    public void RequestFrame()
    {
        if (Interlocked.Exchange(ref _isFrameRequested, 1) == 0)
            WakeHost?.Invoke();
    }

    /// <summary>Clears the request for this frame. Returns whether the host slept before it.</summary>
    public bool BeginFrame()
    {
        if (Interlocked.Exchange(ref _isFrameRequested, 0) != 0)
            _busyUntil = stage.Clock.RealTime + AwakeAfterRequestSeconds;
        var hasSlept = _hasSlept;
        _hasSlept = false;
        return hasSlept;
    }

    /// <summary>Called after a frame. Returns for how many seconds the host may sleep unless a frame is requested, or 0
    /// while frames have to continue.</summary>
    public double PlanSleep()
    {
        var now = stage.Clock.UnscaledTime;
        if (IsActive)
            _busyUntil = Math.Max(_busyUntil, now + AwakeAfterMovementSeconds);
        var due = Math.Min(stage.Delays.SecondsUntilNext(stage.Clock), stage.Routines.SecondsUntilNext(stage.Clock));
        _hasSlept = now >= _busyUntil && due > FrameSeconds;
        return _hasSlept ? Math.Min(MaxSleepSeconds, due) : 0;
    }

    private bool IsActive => stage.IsUserWaiting || stage.Renderer.ChangedAreas.Count > 0 || stage.Tweens.IsAnyPlaying
        || stage.Mixer.HasSounded(MaxBeatSeconds) || stage.IsMicrophoneOpen || stage.Pointers.IsAnyDown;
}
