/*
 * Plays synthetic strums to the strum analyser and checks which fault and which string it reports.
 * Diagnose is the usual path: RecordingOf mixes the strum into faint pink noise,
 * StrumOutcome.Listen judges it against the wanted notes, and the strum it heard is returned. A
 * mistake is made either by letting the played notes differ from the wanted ones, or by a Hand
 * that damps or detunes strings. The voice test calls Listen itself, because it adds speech to the
 * recording and needs to know whether the chord counts.
 */
using Modules.Audio.Chords;
using Support.Measures;
using Support.Sounds;

namespace Audio.Tests;

/// <summary>What <see cref="StrumAnalyser"/> reports about a strum: a right chord, or the string and the
/// fault.</summary>
public sealed class HeardStrumTests
{
    /// <summary>
    /// Each name must exist in Strum.Chords, since the lookups use First, which throws when nothing
    /// matches.
    /// </summary>
    private static readonly string[] Chords = ["C", "Am", "F", "G7", "G", "Dm", "D", "A", "Em", "Bb"];

    [Theory]
    [InlineData(0, 0.05)]
    [InlineData(0, 0.015)]
    [InlineData(-0.6, 0.05)]
    [InlineData(-1, 0.05)]
    public void ACorrectChordIsNeverReportedAsWrong(double sharp, double level)
    {
        // At -1 the chord is checked only if at least one wanted note equals the open string's
        // note. At 0 and -0.6 the first condition already holds, so no chord is skipped.
        foreach (var (tuning, chord, wanted) in ChordsOfTunings())
        {
            // A chord whose strings are all fretted sounds like another chord one fret lower.
            if (sharp > -1 || wanted.Zip(tuning).Any(static s => s.First == s.Second))
            {
                // The chord stands on both sides of the comparison only so that a failure message
                // names it.
                Assert.Equal(
                    (chord, sharp < 0 ? StrumFault.OutOfTune : StrumFault.None),
                    (chord, Diagnose(wanted, tuning, wanted, new() { DetuneSemitones = sharp }, level).Fault));
            }
        }
    }

    [Fact]
    public void DetectsOpenStringsInPlaceOfTheChord()
    {
        foreach (var (tuning, chord, wanted) in ChordsOfTunings())
        {
            // Counts the strings that need a finger, because their wanted note differs from the
            // open one. With one such string the singular fault is expected, with two or more the
            // plural.
            var held = wanted.Zip(tuning).Count(static s => s.First != s.Second);
            Assert.Equal(
                (chord, held > 1 ? StrumFault.OpenStrings : StrumFault.OpenString),
                (chord, Diagnose(tuning, tuning, wanted).Fault));
        }
    }

    /// <summary>If another string has the same note, a muffled one can't be detected, and the chord counts.</summary>
    [Fact]
    public void NamesTheMuffledString()
    {
        foreach (var (tuning, chord, wanted) in ChordsOfTunings())
        {
            for (var i = 0; i < 4; i++)
            {
                // The string itself gives 0, so a count of 1 means that no other string masks it.
                // The remainder keeps its sign: for a wanted 67, a 60 elsewhere gives 7 and the
                // string is skipped, but for a wanted 60, a 65 gives -5 and it is still tested.
                if (wanted.Count(note => (wanted[i] - note) % 12 is 0 or 7) == 1)
                {
                    // An open string is expected as touched and a fretted one as quiet, and both
                    // are identified by their open note, not the fretted one. The var pattern
                    // matches any value, so the default is never chosen; it lets one call supply
                    // both compared fields.
                    Assert.Equal(
                        (chord, wanted[i] == tuning[i] ? StrumFault.TouchedString : StrumFault.QuietString, tuning[i]),
                        (chord, Diagnose(wanted, tuning, wanted, new() { DampedStrings = [i] }) is var heard
                            ? heard.Fault : default, heard.StringNote));
                }
            }
        }
    }

    /// <summary>New strings sink in their first week. Of two strings with the same note, the detuned one can't be
    /// identified.</summary>
    [Theory]
    [InlineData(-0.6)]
    [InlineData(-0.8)]
    public void NamesAStringThatIsOutOfTuneAndBlamesNoFinger(double bend)
    {
        foreach (var (tuning, chord, wanted) in ChordsOfTunings())
        {
            for (var i = 0; i < 4; i++)
            {
                var bends = new double[4];
                bends[i] = bend;
                var heard = Diagnose(wanted, tuning, wanted, new() { StringDetuneSemitones = bends });
                // Only the identical note matters here; an octave is handled by the condition
                // below.
                var isAlone = wanted.Count(note => note == wanted[i]) == 1;
                // Another string may have the same note, or an overtone at it.
                if (bend < -0.7 && !isAlone || wanted.Any(note => wanted[i] - note is 12 or 19))
                {
                    // For these ambiguous cases one of three faults is enough and the string isn't
                    // checked. A doubled note at -0.6 still takes the strict branch, where the
                    // fault is fixed but the string note must be 0.
                    Assert.Contains(heard.Fault, (StrumFault[])
                        [StrumFault.StringOutOfTune, StrumFault.LowString, StrumFault.Other]);
                }
                else
                {
                    Assert.Equal((chord, StrumFault.StringOutOfTune, isAlone ? tuning[i] : 0),
                        (chord, heard.Fault, heard.StringNote));
                }
            }
        }
    }

    [Fact]
    public void DetectsAFingerOnTheNeighbouringString()
    {
        foreach (var tuning in new[] { Strum.Standard, Strum.LowG, Strum.D, Strum.Baritone })
        {
            // The finger is at fret 3 of the third string instead of the fourth, so the string to
            // hold is tuning[3] and the one held by mistake is tuning[2].
            var heard = Diagnose(Strum.Notes(tuning, [0, 0, 3, 0]), tuning, Strum.Notes(tuning, [0, 0, 0, 3]));
            Assert.Equal(
                (StrumFault.OtherString, tuning[3], tuning[2]), (heard.Fault, heard.StringNote, heard.HeldStringNote));
        }
    }

    /// <summary>If another string has the octave, the quiet string may also be a muffled low G.</summary>
    [Theory]
    [InlineData("C", StrumFault.OtherG)]
    [InlineData("Am", StrumFault.NoLowG)]
    public void AHighGIsNotTakenForAQuietLowG(string chord, StrumFault fault)
    {
        var frets = Strum.Chords.First(known => known.Name == chord).Frets;
        // The same frets are played in standard tuning but judged as low G, so the player's first
        // string is the only mismatch between the two tunings.
        var heard = Diagnose(Strum.Notes(Strum.Standard, frets), Strum.LowG, Strum.Notes(Strum.LowG, frets));
        Assert.Equal((fault, Strum.LowG[0]), (heard.Fault, heard.StringNote));
    }

    /// <summary>The voice is a little louder than the strums.</summary>
    [Fact]
    public void ACorrectChordBesideAVoiceIsNeverReportedAsWrong()
    {
        // The index runs from 0 to 9 over the standard tuning's chords and varies the voice, whose
        // third argument goes from 110 to 200. An entry is null if the chord counts or if no strum
        // was heard. At least one strum must be put down to noise, which shows that the voice does
        // disturb the listening.
        var faults = ChordsOfTunings().Where(static strum => strum.Tuning == Strum.Standard).Select((strum, seed) =>
        {
            var sound = RecordingOf(strum.Wanted, strum.Wanted, new(), 0.05);
            sound.Add(Speech.Talk(1.5, 0.06, 110 + 10 * seed, seed));
            var (counts, heard) = StrumOutcome.Listen(sound, strum.Tuning, strum.Wanted);
            return counts ? null : heard?.Fault;
        }).ToArray();
        Assert.DoesNotContain(StrumFault.Other, faults);
        Assert.Contains(StrumFault.Noise, faults);
    }

    /// <summary>A seventh chord contains all notes of the plain one, and one more.</summary>
    [Fact]
    public void ASeventhChordIsNotAcceptedAsThePlainChord()
    {
        foreach (var tuning in new[] { Strum.Standard, Strum.LowG, Strum.D })
        {
            // The two shapes of a pair differ only on the last string, which is open in the plain
            // chord. Which fault is reported doesn't matter, as long as there is one.
            foreach (var (plain, seventh) in
                     new (int[], int[])[] { ([2, 2, 2, 0], [2, 2, 2, 4]), ([2, 2, 1, 0], [2, 2, 1, 3]) })
            {
                var wanted = Strum.Notes(tuning, plain);
                Assert.NotEqual(StrumFault.None, Diagnose(Strum.Notes(tuning, seventh), tuning, wanted).Fault);
            }
        }
    }

    /// <summary>
    /// Gives 20 combinations, ten chords in each of two tunings, with the frets already turned into
    /// notes.
    /// </summary>
    private static IEnumerable<(int[] Tuning, string Chord, int[] Wanted)> ChordsOfTunings() =>
        from tuning in new[] { Strum.Standard, Strum.Baritone }
        from chord in Chords
        select (tuning, chord, Strum.Notes(tuning, Strum.Chords.First(known => known.Name == chord).Frets));

    private static StrumResult Diagnose(
        int[] played, int[] tuning, int[] wanted, Hand? hand = null, double level = 0.05)
    {
        // Fails here if no strum was heard at all, so the callers can rely on a result.
        var heard = StrumOutcome.Listen(RecordingOf(played, wanted, hand ?? new(), level), tuning, wanted).Strum;
        Assert.NotNull(heard);
        return heard.Value;
    }

    /// <summary>
    /// The sums of the notes are passed on as variation, so a chord gets the same arguments in each
    /// run.
    /// </summary>
    private static float[] RecordingOf(int[] played, int[] wanted, Hand hand, double level) =>
        Noise.Pink(1.5, 0.0005).MixedWith(
            Strum.Play(played, new NylonStrings(played.Sum()).Play, 0.9, wanted.Sum(), hand).WithStruckLevel(level), 0.3);
}
