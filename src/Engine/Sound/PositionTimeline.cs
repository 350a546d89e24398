namespace Engine;

/// <summary>Which place of a sound is heard at which moment of the output. Blocks are written ahead of the ear, so a
/// place that was written just now is heard a little later.</summary>
internal struct PositionTimeline
{
    private Segment _last;
    private Segment _before;

    /// <summary>From this output frame on the sound goes on from this place at this speed.</summary>
    public void Continue(double output, double place, double speed)
    {
        if (_last.Speed == speed && Math.Abs(_last.At(output) - place) < 0.5)
            return;
        _before = _last;
        _last = new(output, place, speed);
    }

    /// <summary>The listener has jumped: nothing of what came before counts.</summary>
    public void Reset(double output, double place, double speed) => _before = _last = new(output, place, speed);

    public readonly double PositionAt(double output) =>
        output >= _last.Output ? _last.At(output) : Math.Min(_before.At(output), _last.Place);

    private readonly record struct Segment(double Output, double Place, double Speed)
    {
        public double At(double output) => Place + Math.Max(0, output - Output) * Speed;
    }
}
