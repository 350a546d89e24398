using ContentBuilder.Playing;

namespace ContentBuilder.Tests;

public sealed class LoudnessTests
{
    /// <summary>All songs have the same loudness, and the melody can be heard in the mix.</summary>
    [Theory, MemberData(nameof(TestContent.SongIds), MemberType = typeof(TestContent))]
    public void SongsHaveEqualLoudnessAndAudibleMelodies(int id)
    {
        var file = $"songs/{id}/BandFull-100.ogg";
        var recording = Rendered.Recording(file);
        var loudness = Loudness.Of(recording);
        Assert.InRange(loudness, -16.5, -15.5);
        Assert.InRange(Figures.Peak(recording), -8, -1);
        var tune = Rendered.Remark(file, nameof(Band.VoiceAboveOthers));
        Assert.All(tune, static decibels => Assert.InRange(decibels, 2, 12));
        Assert.InRange(tune.Average(), 2, 9);
        // A solo ukulele is not compared with a band.
        if (TestContent.Songs.Scores.Single(score => score.Id == id).Bars.Any(static bar => bar.Band.Length > 0))
            Assert.InRange(Rendered.Remark(file, nameof(Band.UkuleleAboveOthers)).Average(), 0, 10);
        var mono = Trial.Mono(recording);
        // Two loudspeakers have twice the energy.
        Assert.InRange(Loudness.Of(mono) + 10 * Math.Log10(2) - loudness, -1, 0.1);
        // Each octave above 1000 Hz must be weaker than the one before. Otherwise the sound is harsh or dull.
        Assert.All(Figures.Spectrum(mono)[4..].Index(), static octave =>
            Assert.InRange(octave.Item, -7 - 7 * octave.Index, 1 - 4 * octave.Index));
    }
}
