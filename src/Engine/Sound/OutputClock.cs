namespace Engine;

/// <summary>Maps output frames to time. A device requests its blocks at irregular times; this clock runs
/// evenly.</summary>
internal struct OutputClock
{
    /// <summary>A larger difference means that the device has stopped meanwhile, and isn't smoothed.</summary>
    private const double JumpSeconds = 0.1;

    /// <summary>The part of a difference by which each block corrects the clock.</summary>
    private const double Smoothing = 0.05;

    /// <summary>The difference between the time of the output and that of the computer, in seconds.</summary>
    private double _offset;

    public bool IsRunning { get; private set; }

    /// <summary>Called when the device has requested the block at this position.</summary>
    public void Update(long position, double time)
    {
        var offset = (double)position / Mixer.Rate - time;
        _offset = IsRunning && Math.Abs(offset - _offset) < JumpSeconds ? _offset + (offset - _offset) * Smoothing
            : offset;
        IsRunning = true;
    }

    public readonly double FrameAt(double time) => IsRunning ? (time + _offset) * Mixer.Rate : 0;
}
