using Cairnel;
using Modules.Audio.Chords;
using Support.Sounds;

namespace Audio.Tests;

/// <summary>What a teacher would say of a strum.</summary>
public sealed class HeardStrumTests
{
    private static readonly string[] Chords = ["C", "Am", "F", "G7", "G", "Dm", "D", "A", "Em", "Bb"];

    [Theory]
    [InlineData(0, 0.05)]
    [InlineData(0, 0.015)]
    [InlineData(-0.6, 0.05)]
    [InlineData(-1, 0.05)]
    public void ARightChordIsNeverCalledWrong(double sharp, double level)
    {
        foreach (var (tuning, chord, wanted) in All())
            Assert.Equal(
                (chord, sharp < 0 ? StrumFault.OutOfTune : StrumFault.None),
                (chord, Tell(wanted, tuning, wanted, new() { Sharp = sharp }, level).Fault));
    }

    [Fact]
    public void OpenStringsAreToldFromTheChord()
    {
        foreach (var (tuning, chord, wanted) in All())
            Assert.Equal((chord, StrumFault.OpenStrings), (chord, Tell(tuning, tuning, wanted, new()).Fault));
    }

    /// <summary>Where another string has the note as well, nobody can tell, and the chord counts.</summary>
    [Fact]
    public void AMuffledStringIsNamed()
    {
        foreach (var (tuning, chord, wanted) in All())
            for (var i = 0; i < 4; i++)
                if (wanted.Count(note => (wanted[i] - note) % 12 is 0 or 7) == 1)
                    Assert.Equal(
                        (chord, wanted[i] == tuning[i] ? StrumFault.TouchedString : StrumFault.QuietString, tuning[i]),
                        (chord, Tell(wanted, tuning, wanted, new() { Damps = [i] }) is var heard
                            ? heard.Fault : default, heard.String));
    }

    /// <summary>They have all of its notes, and one besides.</summary>
    [Fact]
    public void SeventhChordsAreNotThePlainOne()
    {
        foreach (var tuning in new[] { Strum.Standard, Strum.LowG, Strum.D })
            foreach (var (plain, seventh) in
                     new (int[], int[])[] { ([2, 2, 2, 0], [2, 2, 2, 4]), ([2, 2, 1, 0], [2, 2, 1, 3]) })
            {
                var wanted = Strum.Notes(tuning, plain);
                Assert.NotEqual(StrumFault.None, Tell(Strum.Notes(tuning, seventh), tuning, wanted, new()).Fault);
            }
    }

    private static IEnumerable<(int[] Tuning, string Chord, int[] Wanted)> All() =>
        from tuning in new[] { Strum.Standard, Strum.Baritone }
        from chord in Chords
        select (tuning, chord, Strum.Notes(tuning, Strum.Chords.First(known => known.Name == chord).Frets));

    /// <summary>What most moments say.</summary>
    private static HeardStrum Tell(int[] played, int[] tuning, int[] wanted, Hand hand, double level = 0.05)
    {
        const int hop = 512;
        var strum = Strum.Play(played, new NylonStrings(played.Sum()).Play, 0.9, wanted.Sum(), hand).Struck(level);
        var sound = Noise.Pink(1.2, 0.0005).With(strum, 0.3);
        PitchClassifier ears = new(hop);
        ears.Set(Parameter.LowNote, tuning.Min());
        ears.Set(Parameter.HighNote, tuning.Max() + 7);
        List<HeardStrum> moments = [];
        for (var end = hop; end <= sound.Length; end += hop)
        {
            ears.Hear(sound.AsSpan(end - hop, hop));
            var tones = new (float, float)[(int)ears.Get(Parameter.Tones)];
            for (var i = 0; i < tones.Length; i++)
                tones[i] = (ears.Get(Parameter.TonePitch + i), ears.Get(Parameter.ToneLevel + i));
            if (tones.Length > 0)
                moments.Add(HeardStrum.Tell(tones, tuning, wanted));
        }

        return moments.GroupBy(static heard => (heard.Fault, heard.String)).MaxBy(static same => same.Count())!.First();
    }
}
