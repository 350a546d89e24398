/*
 * Feeds a simulated microphone signal hop by hop to SignalHistory and measures how much of a known
 * song remains in it. EchoReference receives the samples that were played, as stereo frames, and
 * is written before the hop that is heard at that time. All tests but the last compare two
 * histories of the same signal: one has the reference and removes the song, the other has an empty
 * reference and keeps it. RemainingPower holds this loop and returns the ratio of their powers;
 * the last two tests have loops of their own because they also read RemainingSongPower.
 */
using Cairnel.Analysis;
using Support.Sounds;

namespace Cairnel.Tests;

/// <summary>Removes the application's own music from the microphone's signal.</summary>
public sealed class EchoCancellationTests
{
    private const int Hop = 512;

    /// <summary>The drift between the clocks is in parts per million. The microphone may be muted at first.</summary>
    [Theory]
    [InlineData(0.1, 0)]
    [InlineData(0.25, 0)]
    [InlineData(1.3, 0)]
    [InlineData(0.1, 300)]
    [InlineData(0.1, -300)]
    [InlineData(0.6, -100)]
    [InlineData(0.1, 0, true)]
    [InlineData(0.05, 0, false, 3)]
    public void RemovesAKnownSongWithinSeconds(double late, double drift, bool hasGain = false, int muted = 0)
    {
        var song = SongFromLoudspeaker.Play(20, 0.1, seed: 1);
        Assert.InRange(RemainingPower(song, late, after: 12, new(), drift, hasGain, muted), 0, 0.01);
    }

    /// <summary>A busy computer's output drops out every few seconds.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void FollowsASongThatIsLateAfterDropouts(int seed)
    {
        var song = SongFromLoudspeaker.Play(30, 0.1, seed: 1);
        Assert.InRange(RemainingPower(song, late: 0.1, after: 10, new(), dropouts: new(song.Length, seed)), 0, 0.1);
    }

    /// <summary>The loudspeaker has a buffer, and isn't silent when a busy computer mixes a little late.</summary>
    [Fact]
    public void FollowsASongThatIsMixedLate()
    {
        const int buffer = 2048;
        var song = SongFromLoudspeaker.Play(20, 0.1, seed: 1);
        var left = RemainingPower(song, late: 0, after: 10, new(), countPlayed: heard =>
        {
            var sinceSecond = heard % Sound.Rate;
            // During the first 2,048 samples of each second nothing new is mixed and the buffer
            // drains. At 500 samples into a second, the count is still that second's start plus
            // 2,048; once the buffer is used up, it jumps ahead by 2,048. It never decreases, as
            // WritePlayed requires.
            return Math.Min(song.Length, heard + buffer - (sinceSecond < buffer ? sinceSecond : 0));
        });
        Assert.InRange(left, 0, 0.02);
    }

    /// <summary>The devices are closed between two songs, after which the delay differs a little.</summary>
    [Theory]
    [InlineData(0.1, 0.085, "Speakers", 0, 0.1)]
    [InlineData(0.5, 0.52, "Speakers", 0, 0.1)]
    [InlineData(0.5, 0.52, "Wireless speaker", 0.3, 1)]
    public void KeepsTheEchoPathForTheNextSongOnTheSameDevices(
        double late, double later, string devices, double least, double most)
    {
        EchoReference played = new() { DeviceNames = "Speakers" };
        // This run only teaches the reference the echo path, so its result is dropped. The same
        // object then serves the second song.
        RemainingPower(SongFromLoudspeaker.Play(12, 0.1, seed: 1), late, after: 0, played);
        played.DeviceNames = devices;
        // Only 1.7 s are left for adapting. With the same device name little of the song may
        // remain, but after a change of name at least 30% must, which shows that the old path
        // isn't used for other devices.
        Assert.InRange(
            RemainingPower(SongFromLoudspeaker.Play(3.2, 0.1, seed: 2), later, after: 1.7, played), least, most);
    }

    /// <summary>What is left of the song mustn't count as strums, and in a usual room it mustn't hide them.</summary>
    [Theory]
    [InlineData(0.35, 0.45, 0.04)]
    [InlineData(0.5, 1.2, 0.2)]
    public void KnowsHowMuchOfTheSongIsLeftInARoom(double echoShare, double echoSeconds, double most)
    {
        const int seconds = 14;
        const int secondsLearned = 7;
        EchoReference played = new();
        SignalHistory without = new(2 * Hop, Sound.Rate, Hop, played), with = new(2 * Hop, Sound.Rate, Hop, new());
        RoomReverb room = new(echoShare, echoSeconds);
        var song = SongFromLoudspeaker.Play(seconds, 0.1, seed: 1);
        var heard = Noise.Pink(seconds, 0.0005).MixedWith([.. song.Select(room.Add)], after: 0.05);
        double expected = 0, all = 0;
        var hops = 0;
        var louder = 0;
        for (var at = 0; at + Hop <= heard.Length; at += Hop)
        {
            played.Write([.. song[at..(at + Hop)].SelectMany(static sample => new[] { sample, sample })]);
            without.Add(heard.AsSpan(at, Hop));
            with.Add(heard.AsSpan(at, Hop));
            // The first seven seconds only serve for learning and aren't measured.
            if (at < secondsLearned * Sound.Rate)
                continue;
            expected += without.RemainingSongPower;
            all += Level.Power(with.Latest(Hop));
            hops++;
            // Counts the hops in which the remainder is louder than the history's own estimate,
            // and so could pass for a strum.
            louder += Level.Power(without.Latest(2 * Hop)) > without.RemainingSongPower ? 1 : 0;
        }

        // An estimate that is too high would hide real strums, so it is limited to a share of the
        // full signal's power. The next check limits the opposite error, an estimate that is too
        // low.
        Assert.InRange(expected / all, 0, most);
        Assert.InRange((double)louder / hops, 0, 0.2);
    }

    /// <summary>On a very busy computer the song drops out before the last dropout is found. What is left of it mustn't
    /// count as strums.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void KnowsWhenASongThatDropsOutOftenIsHeard(int seed)
    {
        const int seconds = 30;
        const int secondsLearned = 5;
        var song = SongFromLoudspeaker.Play(seconds, 0.1, seed: 1);
        Dropouts dropouts = new(song.Length, seed, everySeconds: 1) { BufferedSamples = 2048 };
        var heard = Noise.Pink(seconds, 0.0005).MixedWith(dropouts.Apply(song), after: 0.01);
        EchoReference played = new();
        SignalHistory history = new(2 * Hop, Sound.Rate, Hop, played);
        var (start, hops, unexplained) = (0, 0, 0);
        for (var at = 0; at + Hop <= heard.Length; at += Hop)
        {
            // Writes what has been played by the end of this hop. That can be more or less than
            // one hop, because of the buffer and the dropouts.
            var end = Math.Min(song.Length, dropouts.CountPlayed(at + Hop));
            played.Write([.. song[start..end].SelectMany(static sample => new[] { sample, sample })]);
            start = end;
            history.Add(heard.AsSpan(at, Hop));
            if (at < secondsLearned * Sound.Rate)
                continue;
            hops++;
            // A hop is explained if the history itself warns that the song may be heard, or if the
            // power is below twice the estimate. The constant 1e-5 keeps nearly silent hops from
            // counting when the estimate is close to 0.
            var isExplained = history.MayHearSongAlone
                || Level.Power(history.Latest(2 * Hop)) < 2 * history.RemainingSongPower + 1e-5;
            unexplained += isExplained ? 0 : 1;
        }

        Assert.InRange((double)unexplained / hops, 0, 0.04);
    }

    /// <returns>The part of the song's power that is left after so many seconds.</returns>
    private static double RemainingPower(
        float[] song, double late, double after, EchoReference played, double drift = 0, bool hasGain = false,
        int muted = 0, Dropouts? dropouts = null, Func<int, int>? countPlayed = null)
    {
        var seconds = (double)song.Length / Sound.Rate;
        var echo = RoomReverb.Apply(song).WithClockDrift(drift);
        echo = dropouts?.Apply(echo) ?? echo;
        var heard = Noise.Pink(seconds, 0.0005).MixedWith(echo, late).WithGain(0.2);
        if (hasGain)
            heard = CheapMicrophone.Record(heard);
        // Muting comes last, so that the start is exactly zero, without even the noise.
        heard.AsSpan(0, muted * Sound.Rate).Clear();
        countPlayed ??= samples => dropouts?.CountPlayed(samples) ?? samples;
        var start = 0;
        // Writes what is already in the loudspeaker's buffer before the first sample is heard:
        // 2,048 samples in the test with late mixing, and none if playing and hearing go in step.
        WritePlayed(0);
        SignalHistory without = new(2 * Hop, Sound.Rate, Hop, played), with = new(2 * Hop, Sound.Rate, Hop, new());
        double left = 0, all = 0;
        for (var at = 0; at + Hop <= heard.Length; at += Hop)
        {
            WritePlayed(at + Hop);
            without.Add(heard.AsSpan(at, Hop));
            with.Add(heard.AsSpan(at, Hop));
            if (at < after * Sound.Rate)
                continue;
            left += Level.Power(without.Latest(Hop));
            all += Level.Power(with.Latest(Hop));
        }

        // Runs measured from before 10 s may end before the canceller has settled, so only the
        // longer ones must report success.
        Assert.True(after < 10 || without.IsEchoCancelled);
        return left / all;

        // Appends only the samples since the last call. The count mustn't decrease, as a range
        // whose end lies before its start throws.
        void WritePlayed(int heardSamples)
        {
            var end = countPlayed(heardSamples);
            played.Write([.. song[start..end].SelectMany(static sample => new[] { sample, sample })]);
            start = end;
        }
    }
}
