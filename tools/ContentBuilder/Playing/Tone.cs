using System.Collections.Concurrent;

namespace ContentBuilder.Playing;

/// <summary>A tone that lasts as long as the breath, the bow or the bellows: how strong each overtone is, by its
/// frequency and its number.</summary>
internal sealed class Tone(Func<double, int, double> overtone) : IInstrument
{
    private const int Size = 2048, Block = 32, Overtones = 40;
    private const double HighestOvertone = 11000;

    private static readonly float[] Noise = MakeNoise();

    private readonly ConcurrentDictionary<int, float[]> _periods = new();

    /// <summary>In seconds.</summary>
    public double Rise { get; init; } = 0.05;

    public double Fall { get; init; } = 0.08;

    /// <summary>How far the pitch sways in long notes, in half tones.</summary>
    public double Shake { get; init; } = 0.12;

    /// <summary>Seconds from one pitch to the next.</summary>
    public double Glide { get; init; } = 0.012;

    /// <summary>Half tones below the note from which it is reached.</summary>
    public double Scoop { get; init; }

    /// <summary>How fast it fades by itself, as the power of e in a second: a string that is struck.</summary>
    public double Fading { get; init; }

    public double Air { get; init; }

    /// <summary>A tune that goes higher is played an octave lower.</summary>
    public int Highest { get; init; } = 127;

    /// <summary>Several that sound as one, each off by so many hundredths of a half tone.</summary>
    public double[] Together { get; init; } = [0];

    public float[] Sound(IEnumerable<Played> notes, double seconds)
    {
        var track = Track.Silence(seconds);
        foreach (var voice in notes.GroupBy(static note => note.Voice))
        {
            List<Played> breath = [];
            foreach (var note in voice)
            {
                if (!note.IsSlur)
                    Play(track, breath);
                breath.Add(note);
            }

            Play(track, breath);
        }

        return track;
    }

    private void Play(float[] track, List<Played> breath)
    {
        if (breath.Count > 0)
        {
            for (var i = 0; i < Together.Length; i++)
                Play(track, breath, Together[i] / 100, 1 / Math.Sqrt(Together.Length), i * 0.37 % 1);
        }

        breath.Clear();
    }

    private void Play(float[] track, List<Played> breath, double off, double gain, double turned)
    {
        var start = (int)Math.Round(breath[0].Second * Track.Rate);
        var length = breath[^1].Second + breath[^1].Length - breath[0].Second;
        var end = Math.Min(track.Length - start, (int)((length + Fall) * Track.Rate));
        float[] period = PeriodOf(breath[0].Pitch), next = period;
        double place = turned * Size, pitch = breath[0].Pitch - Scoop, since = 0;
        float loudness = 0, mix = 0;
        for (int at = 0, step = 0; at < end; at += Block)
        {
            var time = (double)at / Track.Rate;
            if (step + 1 < breath.Count && breath[step + 1].Second - breath[0].Second <= time)
            {
                (period, next, mix, since) = (next, PeriodOf(breath[++step].Pitch), 0, time);
            }

            pitch += (breath[step].Pitch - pitch) * Math.Min(1, Block / (Glide * Track.Rate));
            var shake = Shake * Math.Clamp((time - since - 0.2) / 0.35, 0, 1)
                * Math.Sin(2 * Math.PI * (5.1 * time + turned));
            var turn = Size * Track.Frequency(pitch + shake + off) / Track.Rate;
            var wanted = (float)(gain * breath[step].Strength * Envelope(time + (double)Block / Track.Rate, length));
            var louder = (wanted - loudness) / Block;
            var last = Math.Min(end, at + Block);
            for (var i = start + at; i < start + last; i++)
            {
                loudness += louder;
                mix = Math.Min(1, mix + 0.002f);
                var whole = (int)place;
                var share = (float)(place - whole);
                var sample = period[whole] + share * (period[whole + 1] - period[whole]);
                sample += mix * (next[whole] + share * (next[whole + 1] - next[whole]) - sample);
                track[i] += loudness * (sample + (float)Air * Noise[i & (Noise.Length - 1)]);
                place += turn;
                if (place >= Size)
                    place -= Size;
            }
        }
    }

    private double Envelope(double time, double length)
    {
        var level = Smooth(time / Rise) * Math.Exp(-Fading * time);
        return time < length ? level : level * Smooth(1 - (time - length) / Fall);
    }

    private static double Smooth(double share)
    {
        share = Math.Clamp(share, 0, 1);
        return share * share * (3 - 2 * share);
    }

    /// <summary>One period and its first sample again. All pitches are equally strong.</summary>
    private float[] PeriodOf(int pitch) => _periods.GetOrAdd(pitch, note =>
    {
        var lowest = Track.Frequency(note);
        var strengths = Enumerable.Range(1, Overtones)
            .Select(n => n * lowest < HighestOvertone ? overtone(n * lowest, n) : 0).ToArray();
        var whole = Math.Sqrt(strengths.Sum(static strength => strength * strength));
        var period = new float[Size + 1];
        for (var i = 0; i <= Size; i++)
        {
            for (var n = 1; n <= Overtones; n++)
                period[i] += (float)(strengths[n - 1] / whole * Math.Sin(2 * Math.PI * (n * i % Size) / Size + n * n));
        }

        return period;
    });

    /// <summary>Breath: neither low nor sharp.</summary>
    private static float[] MakeNoise()
    {
        var noise = new float[1 << 16];
        Random chance = new(4);
        double soft = 0, low = 0;
        for (var i = 0; i < noise.Length; i++)
        {
            soft += 0.3 * (chance.NextDouble() * 2 - 1 - soft);
            low += 0.05 * (soft - low);
            noise[i] = (float)(2 * (soft - low));
        }

        return noise;
    }
}
