namespace Engine;

/// <summary>Maps output frames to positions in a sound. Blocks are written ahead, so a position is heard a little later
/// than it is written.</summary>
internal struct PositionTimeline
{
    private Segment _last;
    private Segment _before;

    /// <summary>Continues from this output frame on at another position and speed.</summary>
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
        output >= _last.Output ? _last.At(output) : Math.Min(_before.At(output), _last.Place);

    private readonly record struct Segment(double Output, double Place, double Speed)
    {
        public double At(double output) => Place + Math.Max(0, output - Output) * Speed;
    }
}
