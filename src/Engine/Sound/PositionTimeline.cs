namespace Engine;

/// <summary>Maps output frames to positions in a sound. Blocks are written ahead, so a position is heard a little later
/// than it is written.</summary>
internal struct PositionTimeline
{
    private Segment _last;
    private Segment _previous;

    /// <summary>Continues at this position and speed from an output frame on. Earlier frames keep their
    /// positions.</summary>
    public void Continue(double outputFrame, double position, double speed)
    {
        if (_last.Speed == speed && Math.Abs(_last.PositionAt(outputFrame) - position) < 0.5)
            return;
        _previous = _last;
        _last = new(outputFrame, position, speed);
    }

    /// <summary>Restarts after a seek. Earlier positions no longer count.</summary>
    public void Reset(double outputFrame, double position, double speed) =>
        _previous = _last = new(outputFrame, position, speed);

    public readonly double PositionAt(double outputFrame) =>
        outputFrame >= _last.StartFrame ? _last.PositionAt(outputFrame) : Math.Min(
            _previous.PositionAt(outputFrame), _last.Position);

    private readonly record struct Segment(double StartFrame, double Position, double Speed)
    {
        public double PositionAt(double outputFrame) => Position + Math.Max(0, outputFrame - StartFrame) * Speed;
    }
}
