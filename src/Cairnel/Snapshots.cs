namespace Cairnel;

/// <summary>Hands finished parameters from the analysis to whoever reads them, and neither ever waits. A few sets are
/// filled in turn, so a set stays as it is for many milliseconds after a newer one was finished.</summary>
internal sealed class Snapshots
{
    private readonly float[][] _sets = new float[8][];
    private int _finished;

    public Snapshots(int length)
    {
        for (var i = 0; i < _sets.Length; i++)
            _sets[i] = new float[length];
    }

    public float[] Finished => _sets[Volatile.Read(ref _finished)];

    /// <summary>The set to fill next; nobody reads it until <see cref="Finish"/>.</summary>
    public float[] Next => _sets[(_finished + 1) % _sets.Length];

    public void Finish() => Volatile.Write(ref _finished, (_finished + 1) % _sets.Length);
}
