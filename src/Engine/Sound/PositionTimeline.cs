namespace Engine;

/// <summary>Maps output frames to positions in a sound. Blocks are written ahead, so a position is heard a little later
/// than it is written.</summary>
internal struct PositionTimeline
{
    private Segment _last;
    private Segment _before;

    /// <summary>Continues at this position and speed from an output frame on. Earlier frames keep their
    /// positions.</summary>
    public void Continue(double output, double place, double speed)
    {
        if (_last.Speed == speed && Math.Abs(_last.At(output) - place) < 0.5)
            return;
        _before = _last;
        _last = new(output, place, speed);
    }

    /// <summary>Restarts after a seek. Earlier positions no longer count.</summary>
    public void Reset(double output, double place, double speed) => _before = _last = new(output, place, speed);

    public readonly double PositionAt(double output) =>
        output >= _last.StartFrame ? _last.At(output) : Math.Min(_before.At(output), _last.Position);

    private readonly record struct Segment(double StartFrame, double Position, double Speed)
    {
        public double At(double output) => Position + Math.Max(0, output - StartFrame) * Speed;
    }
}
