using System.Runtime.CompilerServices;

namespace Cairnel.Analysis;

/// <summary>The last samples heard, in one piece. The rumble, the hum and the offset that microphones add are taken
/// away, and the treble is damped: it tells little about notes and is where noise is loudest.</summary>
internal sealed class SignalHistory(int length, float rate, int hop, EchoReference own)
{
    private readonly float[] _samples = new float[length];
    private readonly HumRemover _fiftyHertz = new(50, rate, hop);
    private readonly HumRemover _sixtyHertz = new(60, rate, hop);
    private readonly EchoCanceller _echoCanceller = new(own, hop, rate);
    private BiquadFilter _highPass = BiquadFilter.HighPass(60, rate);
    private BiquadFilter _lowPass = BiquadFilter.LowPass(1500, rate);

    /// <summary>The same, with fewer samples.</summary>
    public DecimatedHistory Decimated { get; } = new(length);

    /// <summary>Whether the application's own song would be heard here, had it not been taken away.</summary>
    public bool IsEchoCancelled => _echoCanceller.IsCancelling;

    /// <summary>Whether all that is heard may be that song, which isn't taken away yet.</summary>
    public bool MayHearSongAlone => _echoCanceller.MayHearSongAlone;

    [MethodImpl(VectorMath.AtFullSpeed)]
    public void Add(ReadOnlySpan<float> samples)
    {
        _samples.AsSpan(samples.Length).CopyTo(_samples);
        var latest = _samples.AsSpan(_samples.Length - samples.Length);
        var (rumble, treble) = (_highPass, _lowPass);
        for (var i = 0; i < samples.Length; i++)
        {
            // One sample that is no number would otherwise stay in the filters for good.
            var sample = float.IsFinite(samples[i]) ? samples[i] : 0;
            latest[i] = treble.Process(rumble.Process(sample));
        }

        _highPass = rumble;
        _lowPass = treble;
        _echoCanceller.Process(latest);

        // No mains are both, but some overtones of one are also those of the other.
        var isFifty = _fiftyHertz.HumPower > _sixtyHertz.HumPower;
        (isFifty ? _sixtyHertz : _fiftyHertz).Process(latest, takes: false);
        (isFifty ? _fiftyHertz : _sixtyHertz).Process(latest, takes: true);
        Decimated.Update(_samples, samples.Length);
    }

    public ReadOnlySpan<float> Latest(int count) => _samples.AsSpan(_samples.Length - count);
}
