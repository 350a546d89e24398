/*
 * Runs synthetic sounds through a HumRemover hop by hop and judges what it took out, which Remove
 * gets by subtracting the output from the input. PlayEighths supplies strummed chords over faint
 * noise. The tests compare the removed part with the hum that was mixed in, or with silence where
 * there is no hum to find.
 */
using Cairnel.Analysis;
using Support.Sounds;

namespace Cairnel.Tests;

/// <summary>Whether mains hum is told from strings that are strummed without a pause.</summary>
public sealed class HumRemoverTests
{
    private const int Hop = 512;
    private const double Beat = 0.375, Begin = 0.5, End = 16;

    [Theory]
    [InlineData(50, 50.01)]
    [InlineData(60, 59.98)]
    public void HumIsRemovedWhileSomebodyPlays(double mains, double actual)
    {
        var hum = Noise.Hum(End, 0.01, actual);
        // Subtracting the removed part from the true hum leaves the error of the estimate. Only
        // the second half counts, from 8 s on, so the remover has time to settle.
        var left = hum.MixedWith(Remove(PlayEighths().MixedWith(hum), mains).WithGain(-1));
        Assert.InRange(Sound.Rms(left.AsSpan(left.Length / 2)), 0, 0.3 * Sound.Rms(hum));
    }

    [Theory]
    [InlineData(50)]
    [InlineData(60)]
    public void StringsAreNoHum(double mains) =>
        Assert.Equal(0, Sound.Rms(Remove(PlayEighths(), mains)), 0.0001);

    [Fact]
    public void NothingIsRemovedAfterTheHumHasStopped()
    {
        const double stops = 6, known = 8.5;
        var sound = Noise.Hum(stops, 0.01, 50).FollowedBy(Sound.Silence(End - stops))
            .MixedWith(Noise.Pink(End, 0.0005));
        Assert.Equal(0, Sound.Rms(Remove(sound, 50).AsSpan((int)(known * Sound.Rate))), 0.0001);
    }

    /// <summary>Plays chords on a baritone, some of whose strings are near harmonics of the mains.</summary>
    private static float[] PlayEighths()
    {
        int[] song = [4, 11, 14, 4, 7, 16, 4, 11];
        NylonStrings strings = new(1);
        var sound = Noise.Pink(End, 0.0005);
        for (var i = 0; Begin + i * Beat < End; i++)
        {
            // The division comes first, so each chord lasts four beats, or 1.5 s, and the song
            // starts over at i = 32.
            var notes = Strum.Notes(Strum.Baritone, Strum.Chords[song[i / 4 % song.Length]].Frets);
            sound.Add(Strum.Play(notes, strings.Play, Beat, seed: i).WithStruckLevel(0.07), Begin + i * Beat);
        }

        return sound;
    }

    /// <summary>Returns what the hum remover takes out of a sound.</summary>
    private static float[] Remove(float[] sound, double mains)
    {
        HumRemover remover = new(mains, Sound.Rate, Hop);
        var rest = (float[])sound.Clone();
        // A tail shorter than a hop stays as it was cloned and so counts as nothing removed.
        for (var i = 0; i + Hop <= rest.Length; i += Hop)
            remover.Process(rest.AsSpan(i, Hop), removesHum: true);
        return sound.MixedWith(rest.WithGain(-1));
    }
}
