namespace Cairnel;

/// <summary>Passes the results of an analysis to readers on other threads without locks. Several sets are filled in
/// turn, so that a finished one stays unchanged for many milliseconds.</summary>
internal sealed class Snapshots
{
    private readonly float[][] _sets = new float[8][];
    private int _finished;

    public Snapshots(int length)
    {
        for (var i = 0; i < _sets.Length; i++)
            _sets[i] = new float[length];
    }

    public float[] Published => _sets[Volatile.Read(ref _finished)];

    /// <summary>The set that the analysis fills. It isn't read before <see cref="Publish"/>.</summary>
    public float[] Next => _sets[(_finished + 1) % _sets.Length];

    public void Publish() => Volatile.Write(ref _finished, (_finished + 1) % _sets.Length);
}
