namespace Engine;

/// <summary>How long a host may sleep. While nothing moves, sounds or listens, frames come only to see whether anything
/// is due, or at once for whoever stirs.</summary>
internal sealed class FramePacing(Stage stage)
{
    /// <summary>Scaled time would lose what is longer than its longest step.</summary>
    private const double Max = 0.095;

    /// <summary>What somebody has asked for may take a few steps, each of which waits for a frame.</summary>
    private const double AfterStir = 0.3;

    /// <summary>What moves does so in each frame. A cursor that blinks needs no more than one.</summary>
    private const double AfterMove = 0.04;

    /// <summary>Beats may be as far apart, and whoever counts them has to be in time.</summary>
    private const double MaxBeat = 2;

    private const double FrameTime = 1 / 60.0;

    private int _isStirred = 1;
    private bool _hasSlept;
    private double _isBusyUntil;

    /// <summary>Ends the host's sleep. Called from any thread.</summary>
    public Action? Woken { get; set; }

    public bool IsStirred => Volatile.Read(ref _isStirred) != 0;

    /// <summary>From any thread: something waits for the next frame.</summary>
    public void Stir()
    {
        if (Interlocked.Exchange(ref _isStirred, 1) == 0)
            Woken?.Invoke();
    }

    /// <summary>Everything that has stirred until now has its frame. True if the host has slept before it.</summary>
    public bool End()
    {
        if (Interlocked.Exchange(ref _isStirred, 0) != 0)
            _isBusyUntil = stage.Clock.RealTime + AfterStir;
        var hasSlept = _hasSlept;
        _hasSlept = false;
        return hasSlept;
    }

    /// <summary>The seconds for which the host sleeps from now on unless somebody stirs; 0 while the frames go
    /// on.</summary>
    public double Begin()
    {
        var now = stage.Clock.UnscaledTime;
        if (IsMoving)
            _isBusyUntil = Math.Max(_isBusyUntil, now + AfterMove);
        var due = Math.Min(stage.Delays.NextIn(stage.Clock), stage.Routines.NextIn(stage.Clock));
        _hasSlept = now >= _isBusyUntil && due > FrameTime;
        return _hasSlept ? Math.Min(Max, due) : 0;
    }

    private bool IsMoving => stage.IsHurried || stage.Painter.Changed.Count > 0 || stage.Tweens.IsAnyPlaying
        || stage.Mixer.HasSounded(MaxBeat) || stage.IsListening || stage.Pointers.IsAnyDown;
}
