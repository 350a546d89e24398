namespace Engine;

/// <summary>Mixes the two channels of a microphone into one. Some laptops record the same sound in opposite phase, so
/// that the sum of both channels would be silent.</summary>
internal sealed class MonoDownmix
{
    /// <summary>The ratio of powers from which on the difference replaces the sum, until it is softer than the sum.
    /// Wind on an ordinary microphone hardly reaches it.</summary>
    private const float MinPowerRatio = 100;

    private bool _isOpposite;

    /// <summary>Mixes interleaved samples in place, and returns half as many.</summary>
    public ReadOnlySpan<float> Mix(Span<float> stereo)
    {
        float sumPower = 0, differencePower = 0;
        for (var i = 0; i < stereo.Length; i += 2)
        {
            var (left, right) = (stereo[i], stereo[i + 1]);
            sumPower += (left + right) * (left + right);
            differencePower += (left - right) * (left - right);
        }

        _isOpposite = differencePower > (_isOpposite ? 1 : MinPowerRatio) * sumPower;
        var sign = _isOpposite ? -1 : 1;
        var mono = stereo[..(stereo.Length / 2)];
        for (var i = 0; i < mono.Length; i++)
            mono[i] = (stereo[2 * i] + sign * stereo[2 * i + 1]) / 2;
        return mono;
    }
}
