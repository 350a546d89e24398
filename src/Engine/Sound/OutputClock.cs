namespace Engine;

/// <summary>Which output frame belongs to which moment. A device asks for its blocks at uneven times; this runs
/// evenly.</summary>
internal struct OutputClock
{
    private const double Jump = 0.1;
    private const double Pull = 0.05;

    private double _offset;

    public bool Runs { get; private set; }

    /// <summary>The device has just asked for the block that begins here.</summary>
    public void Note(long position, double time)
    {
        var offset = (double)position / Mixer.Rate - time;
        _offset = Runs && Math.Abs(offset - _offset) < Jump ? _offset + (offset - _offset) * Pull : offset;
        Runs = true;
    }

    public readonly double At(double time) => Runs ? (time + _offset) * Mixer.Rate : 0;
}
