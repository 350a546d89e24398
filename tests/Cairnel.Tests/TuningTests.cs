/*
 * Renders strings, chords and noises and lets PitchReading or the measuring classes listen to
 * them. The tests then compare the readings with the known notes, which are numbers in semitones
 * whose fractions are cents / 100. Readings shortly after a pluck are skipped where the previous
 * sound may still prevail.
 */
using Support.Measures;
using Support.Sounds;

namespace Cairnel.Tests;

/// <summary>The accuracy of the tuner. "bench/Figures" prints the same figures for more strings.</summary>
public sealed class TuningTests
{
    /// <summary>
    /// In cents. The list repeats when there are more strings than entries.
    /// </summary>
    private static readonly int[] Detunings = [-40, 20, -13, 7, -27];

    [Theory]
    [InlineData("nail", "clean")]
    [InlineData("nail", "room")]
    [InlineData("partials", "soft")]
    [InlineData("partials", "hiss")]
    [InlineData("weak base", "room")]
    [InlineData("no base", "clean")]
    public void MeasuresOpenStringsToAFractionOfACent(string kind, string place)
    {
        // A note 60 in second place becomes 60.2, so rounding to whole semitones would be noticed.
        var notes = TuningAccuracy.OpenStrings.Select((note, i) => note + Detunings[i % Detunings.Length] / 100.0);
        var heard = new TuningAccuracy(kind, place, notes);
        Assert.InRange(heard.MedianError, 0, 0.5);
        Assert.InRange(heard.Error95, 0, 2);
        Assert.Equal(0, heard.WrongNoteCount);
        Assert.InRange(heard.MedianFirstSeconds, 0, 0.06);
        Assert.InRange(heard.MaxFirstSeconds, 0, 0.07);
        Assert.InRange(heard.MinShownShare, 0.95, 1);
        Assert.InRange(heard.MinEarlyEnergyShare, 0.5, 1);
    }

    [Theory]
    [InlineData("white noise")]
    [InlineData("claps")]
    [InlineData("hum, 50 Hz")]
    [InlineData("hum, 60 Hz")]
    [InlineData("hum that begins")]
    [InlineData("low voice")]
    [InlineData("high voice")]
    public void ShowsNoNoteForUnpitchedSounds(string sound)
    {
        // A stray reading is allowed, but notes may fill only a twentieth of the time and none may
        // last longer than 0.2 s.
        var heard = new NoteSteadiness(PitchReading.Listen(PitchlessSounds.Sounds[sound](1)));
        Assert.InRange(heard.ShownShare, 0, 0.05);
        Assert.InRange(heard.LongestNoteSeconds, 0, 0.2);
    }

    [Fact]
    public void ShowsAPluckedStringWhileOthersRing()
    {
        int[] notes = [67, 60, 64, 69, 60];
        const double beat = 0.7;
        var sound = Noise.Pink(notes.Length * beat, 0.0005);
        for (var i = 0; i < notes.Length; i++)
        {
            sound = sound.MixedWith(
                AdditiveString.Play(new Pluck { Note = notes[i], Seed = i }).WithStruckLevel(0.07), i * beat);
        }

        // The first 0.1 s of each beat is left out, as the string before may still be shown.
        // Dividing by the beat gives the index of the latest pluck: 1.5 s is in beat 2, where 64
        // is expected although 67 and 60 still ring.
        foreach (var moment in PitchReading.Listen(sound).Where(moment => moment.Seconds % beat > 0.1))
            Assert.Equal(notes[(int)(moment.Seconds / beat)], moment.F0, 0.05);
    }

    [Theory]
    [InlineData("weak base", 65.87, 38)]
    [InlineData("no base", 60.2, 23)]
    public void DoesNotMistakeAFadingStringForAnother(string kind, double note, int seed)
    {
        var (pluck, background) =
            TuningAccuracy.Surroundings["room"](
                TuningAccuracy.StringKinds[kind](new Pluck { Note = note, Seed = seed }), seed);
        // The next semitone is 100 cents away, so an error within 50 still means the right string.
        Assert.All(
            new TuningMeasurement(note, pluck, background).Errors, static error => Assert.InRange(error, -50, 50));
    }

    /// <summary>Small bodies and microphones weaken the fundamental.</summary>
    [Theory]
    [InlineData(64, 50, "weak base")]
    [InlineData(60, 67, "no base")]
    [InlineData(60, 64, "nail")]
    [InlineData(67, 64, "nail")]
    public void ShowsAStringPluckedRightAfterAnother(int before, int note, string kind)
    {
        const double second = 0.8;
        var play = TuningAccuracy.StringKinds[kind];
        var sound = Noise.Pink(1.4, 0.0003)
            .MixedWith(play(new Pluck { Note = before, Seed = 8 }).WithStruckLevel(0.05), 0.2)
            .MixedWith(play(new Pluck { Note = note, Seed = 4 }).WithStruckLevel(0.05), second);
        // The older string rings on under the new one, which must be shown from 0.95 s on.
        AssertHeard(note, sound, from: second + 0.15);
    }

    [Theory]
    [InlineData(67)]
    [InlineData(60)]
    public void ShowsAStringAfterStrummingDuringTheStart(int note)
    {
        const double opens = 0.3, changes = 1.2, stops = 1.55, plucked = 1.7;
        var pluck = AdditiveString.Play(new Pluck { Note = note }).WithStruckLevel(0.05);
        for (var chord = 0; chord < 5; chord++)
        {
            // The second chord takes over at 1.2 s and is strummed for 0.35 s, so that the
            // strumming ends 0.15 s before the pluck.
            var sound = Sound.Silence(2.3).MixedWith(Strummed(chord, changes))
                .MixedWith(Strummed(chord + 1, stops - changes), changes);
            // Cutting off the first 0.3 s makes the listening begin in the middle of a chord. All
            // later times move with it: the pluck comes at 1.4 s and is judged from 1.55 s.
            AssertHeard(
                note, sound.MixedWith(pluck, plucked)[(int)(opens * Sound.Rate)..], from: plucked - opens + 0.15);
        }

        static float[] Strummed(int chord, double seconds) => Strum.Play(
            Strum.Notes(Strum.Standard, Strum.Chords[chord].Frets), WaveguideString.Play, seconds, seed: chord);
    }

    /// <summary>
    /// Expects the note within 10 cents in each reading later than the given seconds. The sound has
    /// to last beyond that time, because the loop has nothing to compare otherwise.
    /// </summary>
    private static void AssertHeard(int note, float[] sound, double from)
    {
        foreach (var moment in PitchReading.Listen(sound).Where(moment => moment.Seconds > from))
            Assert.Equal(note, moment.F0, 0.1);
    }

    [Theory]
    [InlineData(67, 49.98)]
    [InlineData(60, 60.01)]
    [InlineData(69, 50)]
    public void ShowsAStringDespiteLoudMainsHum(int note, double mains)
    {
        const double plucked = 1, end = plucked + 1.1;
        // The hum sounds alone for a second before the string joins it.
        var sound = Noise.Hum(end, 0.02, mains).MixedWith(Noise.Pink(end, 0.0002))
            .MixedWith(AdditiveString.Play(new Pluck { Note = note }).WithStruckLevel(0.02), plucked);
        AssertHeard(note, sound, from: plucked + 0.1);
    }

    /// <summary>The partials were measured on a wound G string, 0.2 seconds after the pluck.</summary>
    [Fact]
    public void WeighsPartialsByTheirLoudness()
    {
        (double Cents, double Decibels)[] partials = [(0, 0), (6, -7), (9, -22), (8, -16), (8, -10), (7, -25)];
        var sound = Sound.Silence(1);
        for (var n = 1; n <= partials.Length; n++)
        {
            var (cents, decibels) = partials[n - 1];
            // Each partial is a multiple of its own slightly sharp fundamental: the second one, 6
            // cents high, is twice the frequency of note 55.06.
            var turn = 2 * Math.PI * n * Sound.Frequency(55 + cents / 100) / Sound.Rate;
            for (var i = 0; i < sound.Length; i++)
            {
                // Decibels are of amplitude, so -20 would mean a tenth.
                sound[i] += (float)(
                    0.1 * Math.Pow(10, decibels / 20) * Math.Exp(-2.0 * i / Sound.Rate) * Math.Sin(turn * i));
            }
        }

        // A plain mean of the six deviations would be 38 / 6, or 6.3 cents, and give 55.063. The
        // upper limit of 55.03 therefore holds only if the loud first partial outweighs the faint
        // sharp ones.
        foreach (var moment in PitchReading.Listen(Sound.Silence(0.3).FollowedBy(sound)).Where(moment => moment.Seconds > 0.5))
            Assert.InRange(moment.F0, 54.98, 55.03);
    }

    [Fact]
    public void FollowsAStringWhileItIsTuned()
    {
        const double centsASecond = 150;
        var sound = new float[2 * Sound.Rate];
        var phase = 0.0;
        for (var i = 0; i < sound.Length; i++)
        {
            var time = (double)i / Sound.Rate;
            // The phase is summed up in turns, sample by sample, because the frequency changes.
            // Multiplying the current frequency by the time would bend the pitch too far.
            phase += Sound.Frequency(60 + Math.Max(0, time - 0.5) * centsASecond / 100) / Sound.Rate;
            for (var n = 1; n <= 4; n++)
                sound[i] += (float)(0.1 / n * Math.Exp(-time) * Math.Sin(2 * Math.PI * n * phase));
        }
        // The glide begins at 0.5 s, so a window of 0.2 s lies wholly within it from 0.7 s on. At
        // 1.0 s the expected reading is 60.6, the note that sounded at 0.9 s.
        foreach (var moment in PitchReading.Listen(sound).Where(moment => moment.Seconds > 0.8))
        {
            // A reading is the mean of the last 0.2 s, and therefore 0.1 s late.
            var note = 60 + (moment.Seconds - 0.6) * centsASecond / 100;
            Assert.Equal(note, moment.F0, 0.05);
        }
    }

    [Fact]
    public void EnergiesTellLoudAndSoftPlayingFromSilence()
    {
        // Returns the highest energy of the winning note for a string struck at the given level
        // over faint noise.
        double Loudest(double level)
        {
            var pluck = WaveguideString.Play(new Pluck { Note = 60, Hardness = 0.12 }).WithStruckLevel(level);
            return PitchReading.Listen(Noise.Pink(1, 0.0005).MixedWith(pluck, 0.5)).Max(moment => moment.Winner);
        }
        // The three ranges do not touch, so thresholds between them can tell loud from soft and
        // soft from silence. For the noise, the total is limited instead of the winner.
        Assert.InRange(Loudest(0.1), 50_000, 150_000);
        Assert.InRange(Loudest(0.008), 1_500, 10_000);
        Assert.InRange(PitchReading.Listen(Noise.Pink(2, 0.0007)).Max(moment => moment.Total), 0, 300);
    }
}
