using Cairnel.Analysis;
using Support.Sounds;

namespace Cairnel.Tests;

/// <summary>Finds out by how much the application's music is late after a dropout.</summary>
public sealed class DropoutFinderTests
{
    private const int Hop = 512;
    private const double Beat = 0.5;

    /// <summary>A learner who strums on each beat is louder than the music, and hides the dropout. Otherwise the music
    /// would complete wrong chords until a pause.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(40)]
    [InlineData(400)]
    [InlineData(900)]
    public void FindsADropoutWhileTheLearnerIsLouder(int lateSamples)
    {
        const int seconds = 8;
        const int dropout = 4 * Sound.Rate;
        var song = SongFromLoudspeaker.Play(seconds, 0.05, seed: 1);
        var heard = Noise.Pink(seconds, 0.0005);
        for (var i = 0; i < heard.Length; i++)
            heard[i] += i < dropout ? song[i] : song[i - lateSamples];
        NylonStrings strings = new(1);
        for (var beat = 0; beat * Beat < seconds; beat++)
        {
            var strum = Strum.Play(Strum.Notes(Strum.Standard, [2, 0, 1, 0]), strings.Play, 2 * Beat, beat);
            heard.Add(strum.WithStruckLevel(0.1), beat * Beat);
        }

        DropoutFinder finder = new(Sound.Rate);
        List<(int At, int Delay)> found = [];
        for (var at = 0; at + Hop <= heard.Length; at += Hop)
        {
            var expected = song.AsSpan(Math.Max(0, at - found.Sum(static dropout => dropout.Delay)), Hop);
            if (finder.Process(heard.AsSpan(at, Hop), expected) is { } delay)
                found.Add((at, delay));
        }

        if (lateSamples == 0)
        {
            Assert.Empty(found);
            return;
        }

        var (foundAt, foundDelay) = Assert.Single(found);
        Assert.InRange(foundAt, dropout, dropout + Sound.Rate / 2);
        Assert.InRange(foundDelay, lateSamples - 4, lateSamples + 4);
    }
}
