/*
 * Feeds the same microphone signal to two histories, one that knows the played song and one that
 * gets an empty PlayedSound. The ratio of their powers, summed after the first twelve seconds,
 * tells how much of the song is left.
 */
using Cairnel.Analysis;
using Support.Sounds;

namespace Cairnel.Tests;

/// <summary>A microphone that hears what the application plays out of a loudspeaker.</summary>
public sealed class OwnMusicTests
{
    private const int Hop = 512;

    /// <summary>Drifts are in millionths.</summary>
    [Theory]
    [InlineData(0.1, 0)]
    [InlineData(0.25, 0)]
    [InlineData(1.3, 0)]
    [InlineData(0.1, 300)]
    [InlineData(0.1, -300)]
    [InlineData(0.6, -100)]
    [InlineData(0.1, 0, true)]
    public void After_some_seconds_little_is_left_of_it(double late, double drift, bool hasGain = false)
    {
        const int seconds = 20, learned = 12;
        var song = LeakingSong.Play(seconds, 0.1, seed: 1);
        var heard = Noise.Pink(seconds, 0.0005).With(Room.Reverberate(song).Drifting(drift), late).Times(0.2);
        if (hasGain)
            heard = CheapMicrophone.Hear(heard);
        PlayedSound played = new();
        SignalHistory without = new(2 * Hop, Sound.Rate, Hop, played), with = new(2 * Hop, Sound.Rate, Hop, new());
        double left = 0, all = 0;
        for (var at = 0; at + Hop <= heard.Length; at += Hop)
        {
            // Each sample is written twice, as for two interleaved channels: a, b becomes a, a, b,
            // b. The hop is written before the histories get the sound heard at the same time.
            played.Write([.. song.AsSpan(at, Hop).ToArray().SelectMany(static sample => new[] { sample, sample })]);
            without.Add(heard.AsSpan(at, Hop));
            with.Add(heard.AsSpan(at, Hop));
            if (at < learned * Sound.Rate)
                continue;
            left += Level.Power(without.Latest(Hop));
            all += Level.Power(with.Latest(Hop));
        }

        Assert.True(without.LacksOwnMusic);
        // One hundredth of the power means at least 20 dB less.
        Assert.InRange(left / all, 0, 0.01);
    }
}
