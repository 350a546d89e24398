using System.Runtime.CompilerServices;

namespace Cairnel.Analysis;

/// <summary>Keeps the latest samples, filtered for the analysis: without rumble, hum and the application's own music,
/// and with damped treble, where noise is loudest.</summary>
internal sealed class SignalHistory(int length, float rate, int hop, EchoReference reference)
{
    private readonly float[] _samples = new float[length];
    private readonly float[] _samplesWithSong = new float[length];
    private readonly HumRemover _fiftyHertz = new(50, rate, hop);
    private readonly HumRemover _sixtyHertz = new(60, rate, hop);
    private readonly EchoCanceller _echoCanceller = new(reference, hop, rate);
    private BiquadFilter _highPass = BiquadFilter.HighPass(60, rate);
    private BiquadFilter _lowPass = BiquadFilter.LowPass(1500, rate);

    /// <summary>The filtered samples, decimated.</summary>
    public DecimatedHistory Decimated { get; } = new(length);

    /// <summary>The same samples, before the hum and the application's own music were removed.</summary>
    public DecimatedHistory DecimatedWithSong { get; } = new(length);

    /// <summary>Whether the application's own song is heard and removed.</summary>
    public bool IsEchoCancelled => _echoCanceller.IsCancelling;

    /// <summary>Whether all sound may be the application's own song, which isn't removed yet.</summary>
    public bool MayHearSongAlone => _echoCanceller.MayHearSongAlone;

    /// <summary>The power up to which the latest samples may be what is left of the song that was removed.</summary>
    public double RemainingSongPower => _echoCanceller.RemainingPower;

    /// <summary>Whether the song was heard until the latest hop, since it had dropped out.</summary>
    public bool HasFoundDropout => _echoCanceller.HasFoundDropout;

    [MethodImpl(VectorMath.AtFullSpeed)]
    public void Add(ReadOnlySpan<float> samples)
    {
        _samples.AsSpan(samples.Length).CopyTo(_samples);
        _samplesWithSong.AsSpan(samples.Length).CopyTo(_samplesWithSong);
        var latest = _samples.AsSpan(_samples.Length - samples.Length);
        var (highPass, lowPass) = (_highPass, _lowPass);
        for (var i = 0; i < samples.Length; i++)
        {
            // A sample that isn't finite would stay in the filters forever.
            var sample = float.IsFinite(samples[i]) ? samples[i] : 0;
            latest[i] = lowPass.Process(highPass.Process(sample));
        }

        _highPass = highPass;
        _lowPass = lowPass;
        latest.CopyTo(_samplesWithSong.AsSpan(_samples.Length - samples.Length));
        _echoCanceller.Process(latest);

        // Mains have only one frequency, but some overtones of 50 and 60 Hz coincide.
        var isFifty = _fiftyHertz.HumPower > _sixtyHertz.HumPower;
        (isFifty ? _sixtyHertz : _fiftyHertz).Process(latest, removesHum: false);
        (isFifty ? _fiftyHertz : _sixtyHertz).Process(latest, removesHum: true);
        Decimated.Update(_samples, samples.Length);
        DecimatedWithSong.Update(_samplesWithSong, samples.Length);
    }

    public ReadOnlySpan<float> Latest(int count) => _samples.AsSpan(_samples.Length - count);
}
