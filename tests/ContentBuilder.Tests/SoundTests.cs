/*
 * Measures the rendered single sounds: the reference tones for their pitch, and the whole
 * catalogue for loudness, a quiet start and a silent end. Both groups come from the piece lists of
 * the content builder, so a new piece is tested without a change here.
 */
using ContentBuilder.Sounds;

namespace ContentBuilder.Tests;

public sealed class SoundTests
{
    public static TheoryData<string> Tones => [.. ContentBuilder.Sounds.Tones.Pieces.Select(static p => p.Path)];

    public static TheoryData<string> All => [.. Catalogue.Pieces.Select(static p => p.Path)];

    [Theory, MemberData(nameof(Tones))]
    public void ReferenceTonesAreInTune(string path)
    {
        // The file is named after its note number, which is the expected pitch.
        var note = int.Parse(Path.GetFileName(path));
        var sound = Rendered.Sound(path);
        Assert.InRange(Rendered.CentsOff(sound, note), -0.5, 0.5);
        // The tuner gets 10 windows to settle. The tolerance of 0.02 notes is 2 cents, so a window
        // without a reading, −1, fails too.
        var readings = Rendered.ReadPitches(sound).Skip(10).Take(80).ToArray();
        Assert.All(readings, reading => Assert.InRange(reading, note - 0.02, note + 0.02));
    }

    [Theory, MemberData(nameof(All))]
    public void SoundsHaveASuitableLoudnessAndFadeOut(string path)
    {
        var sound = Rendered.Sound(path);
        Assert.InRange(sound.Max(Math.Abs), 0.1, 0.99);
        Assert.InRange(Track.Loudness(sound), 0.04, 0.25);
        Assert.InRange(Math.Abs(sound[0]), 0, 0.05);
        // A sound that still swings at its last sample would end with a click.
        Assert.All(sound[^200..], static sample => Assert.InRange(Math.Abs(sample), 0, 0.002));
    }
}
