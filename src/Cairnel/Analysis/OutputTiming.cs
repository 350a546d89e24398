namespace Cairnel.Analysis;

/// <summary>Finds out whether a busy computer mixes the application's music in time. If not, the loudspeaker may be
/// silent for a moment, after which the music is late.</summary>
internal sealed class OutputTiming(float rate, int hop)
{
    /// <summary>How long the output is observed, in seconds.</summary>
    private const double WindowSeconds = 0.2;

    /// <summary>How much later than usual the output may be mixed, in seconds. Most devices buffer more.</summary>
    private const double MaxLateSeconds = 0.03;

    /// <summary>The seconds after which a dropout has been found, or the loudspeaker has been learned again.</summary>
    private const double RecoverySeconds = 1;

    /// <summary>The seconds after that in which the music may still be heard otherwise than expected.</summary>
    private const double MaxLostSeconds = 2;

    /// <summary>The seconds for which a dropout still disturbs after it was found.</summary>
    private const double FoundSeconds = 0.2;

    /// <summary>By how many samples the output was ahead of the microphone in the latest hops.</summary>
    private readonly double[] _ahead = new double[(int)Math.Ceiling(WindowSeconds * rate / hop)];

    private long _heardSamples;

    /// <summary>By how many samples that varies if nothing is late, since devices play and hear whole blocks.</summary>
    private double _usualVariation = double.PositiveInfinity;

    /// <summary>The seconds for which the music is still disturbed. It is negative afterwards.</summary>
    private double _disturbedSeconds = double.NegativeInfinity;

    /// <summary>Whether the music may have dropped out a moment ago, so that it isn't heard as expected.</summary>
    public bool IsDisturbed => _disturbedSeconds > 0;

    /// <summary>Whether that was so recently that the music counts as disturbed until it is heard as
    /// expected.</summary>
    public bool MayBeLost => _disturbedSeconds > -MaxLostSeconds;

    /// <summary>Processes the next hop of the microphone.</summary>
    /// <param name="end">The number of samples that were mixed so far.</param>
    public void Process(long end)
    {
        _heardSamples += hop;
        _ahead.AsSpan(1).CopyTo(_ahead);
        _ahead[^1] = end - _heardSamples;
        var most = _ahead.Max();
        _usualVariation = Math.Min(_usualVariation, most - _ahead.Min());
        var isLate = most - _ahead[^1] > _usualVariation + MaxLateSeconds * rate;
        _disturbedSeconds = isLate ? RecoverySeconds : _disturbedSeconds - hop / rate;
    }

    /// <summary>Called when it is known by how much the music is late since a dropout.</summary>
    public void OnDropoutFound() => _disturbedSeconds = Math.Min(_disturbedSeconds, FoundSeconds);
}
