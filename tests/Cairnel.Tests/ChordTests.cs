/*
 * Synthesises strums, mixes them with noise, songs or dropouts, and checks when ChordJudge accepts
 * the notes of a chord. Notes turns a chord name and a tuning into note numbers, Strum.Play
 * renders them with a string model, and the result is added to pink noise. FindAcceptance then
 * gives a time in seconds from the start of the sound, or positive infinity if the chord isn't
 * accepted. Seeds are fixed, so that the tests can be repeated. The last test goes one level lower
 * and reads the energies of single notes from PitchClassifier.
 */
using Support.Measures;
using Support.Sounds;

namespace Cairnel.Tests;

/// <summary>Judges chords by the energies of their notes.</summary>
public sealed class ChordTests
{
    /// <summary>
    /// Seconds of bare noise before the first strum. Acceptance times count from the start of the
    /// sound, so the tests subtract this value or search from it.
    /// </summary>
    private const double StrumStart = 0.2;

    /// <summary>The number of clicks before a song.</summary>
    private const int Clicks = 4;

    [Theory]
    [InlineData("C", "Am", "F", "G7")]
    [InlineData("F", "C", "Dm", "Bb")]
    [InlineData("G", "D", "C", "G7")]
    [InlineData("Am", "F", "Dm", "Em")]
    [InlineData("G7", "G", "D7", "Em")]
    public void AcceptsAStrummedChordQuicklyAndNoSimilarChord(string played, params string[] neighbours)
    {
        // Each row runs with two tunings and two string models, so four sounds must all meet the
        // same limits.
        foreach (var strings in new[] { Strum.Standard, Strum.D })
        {
            foreach (var play in new Func<Pluck, float[]>[] { new NylonStrings(1).Play, AdditiveString.Play })
            {
                var strum = Strum.Play(Notes(played, strings), play, 1, seed: 1);
                var sound = Noise.Pink(1.2, 0.0005).MixedWith(strum, StrumStart);
                // The judged range reaches from the lowest open string to seven semitones above
                // the highest one.
                var judge = new ChordJudge(sound, strings.Min(), strings.Max() + 7);
                // The chord must be accepted 50 to 400 ms after the strum, which is between 0.25
                // and 0.6 s in the sound.
                Assert.InRange(judge.FindAcceptance(Notes(played, strings)) - StrumStart, 0.05, 0.4);
                Assert.All(neighbours, chord =>
                    Assert.Equal(double.PositiveInfinity, judge.FindAcceptance(Notes(chord, strings))));
            }
        }
    }

    /// <summary>
    /// The last two numbers bound the share of accepted strums. Correct playing needs a high lower
    /// bound, while a wrong or missing string needs an upper bound near 0: with string 2 damped, at
    /// most 3% may be accepted.
    /// </summary>
    [Theory]
    [InlineData("firm", 0.98, 1)]
    [InlineData("soft", 0.98, 1)]
    [InlineData("soft, without a pause", 0.98, 1)]
    [InlineData("right after F", 0.98, 1)]
    [InlineData("microphone turned down", 0.98, 1)]
    [InlineData("cheap microphone", 0.98, 1)]
    [InlineData("in a loud room", 0.98, 1)]
    [InlineData("over a song", 0.98, 1)]
    [InlineData("soft, with loud hum", 0.98, 1)]
    [InlineData("soft, beside a fan", 0.95, 1)]
    [InlineData("muted", 0, 0)]
    [InlineData("string 2 damped", 0, 0.03)]
    [InlineData("string 4 a fret off", 0, 0.05)]
    [InlineData("nobody, song", 0, 0)]
    public void AcceptsAChordOnlyIfAllStringsArePlayed(string way, double least, double most) =>
        Assert.InRange(new StrumMeasurement(way, Strum.Standard).AcceptedShare, least, most);

    [Theory]
    [InlineData("beside a television", 0.7)]
    [InlineData("over a loudspeaker", 0.68)]
    public void AcceptsChordsDespiteOtherSounds(string way, double least) =>
        Assert.InRange(new StrumMeasurement(way, Strum.Baritone).AcceptedShare, least, 1);

    [Fact]
    public void AcceptsStrumsSofterThanThoseBefore()
    {
        const double beat = 0.7;
        // The levels go up and down, so that a strum can be much softer than the one before: the
        // second has 0.014 after 0.026, about half.
        double[] levels = [0.026, 0.014, 0.02, 0.016, 0.024, 0.016, 0.018, 0.02, 0.015, 0.025, 0.014, 0.019, 0.016];
        var strings = new NylonStrings(1);
        var sound = Noise.Pink((levels.Length + 1) * beat, 0.0005);
        foreach (var (i, level) in levels.Index())
            sound.Add(Strum.Play(Played(i), strings.Play, beat, seed: i).WithStruckLevel(level), i * beat);
        var judge = new ChordJudge(sound, 60, 76);
        // Each strum must be accepted within its own beat. For i = 2 the search starts at 1.4 s
        // and must succeed by 2.1 s.
        Assert.All(
            levels, (_, i) => Assert.InRange(judge.FindAcceptance(Played(i), i * beat), i * beat, (i + 1) * beat));

        // Chords alternate, so a strum can't be accepted just because the same chord is still
        // ringing.
        static int[] Played(int strum) => Notes(strum % 2 == 0 ? "C" : "F", Strum.Standard);
    }

    /// <summary>Plays quarters or sixteenths at tempo 80.</summary>
    [Theory]
    [InlineData(0.75, 2)]
    [InlineData(0.1875, 2)]
    [InlineData(0.1875, 3)]
    public void AcceptsSoftStrumsForAWholeSong(double beat, int seed)
    {
        const int bars = 16;
        // One bar of four beats with an accent on the first. The factor 4 in the assertion below
        // has to match the length of this array.
        double[] levels = [0.02, 0.013, 0.013, 0.013];
        var strings = new NylonStrings(seed);
        var notes = Notes("C", Strum.Standard);
        var sound = Noise.Pink((levels.Length * bars + 1) * beat, 0.0005);
        for (var i = 0; i < levels.Length * bars; i++)
        {
            sound.Add(
                Strum.Play(notes, strings.Play, beat, seed: i).WithStruckLevel(levels[i % levels.Length]), i * beat);
        }

        var judge = new ChordJudge(sound, 60, 76);
        // One acceptance in each bar is enough, on whichever beat. With a beat of 0.75 s, the bar
        // with index 3 must be accepted between 9 and 12 s.
        Assert.All(Enumerable.Range(0, bars).Select(bar => bar * 4 * beat),
            begin => Assert.InRange(judge.FindAcceptance(notes, begin), begin, begin + 4 * beat));
    }

    /// <summary>The strings of a baritone are still loud when the next strum begins.</summary>
    [Fact]
    public void AcceptsSoftStrumsOfStringsThatRingLong()
    {
        const double beat = 0.8;
        const int strums = 12;
        var notes = Notes("F", Strum.Baritone);
        var sound = Noise.Pink(strums * beat, 0.0005);
        for (var i = 0; i < strums; i++)
            sound.Add(Strum.Play(notes, PlayString, beat, seed: i).WithStruckLevel(0.015), i * beat);
        var judge = new ChordJudge(sound, 50, 71);
        Assert.All(Enumerable.Range(0, strums).Select(static i => i * beat),
            begin => Assert.InRange(judge.FindAcceptance(notes, begin), begin, begin + beat));

        static float[] PlayString(Pluck pluck) => AdditiveString.Play(pluck with { Ring = 2 * pluck.Ring });
    }

    /// <summary>
    /// Of the 12 bars, 10 are counted. With strums, at least 9 of them must be accepted; at level 0
    /// only the song sounds, and none may be.
    /// </summary>
    [Theory]
    [InlineData(0.02, 9, 10)]
    [InlineData(0, 0, 0)]
    public void AcceptsSoftChordsOverALeakingSongButNotTheSong(
        double level, int least, int most)
    {
        const double bar = 2.4, leak = 0.01;
        const int bars = 12;
        var song = SongFromLoudspeaker.Play(bars * bar, 0.1, seed: 1);
        float[] frames = [.. song.SelectMany(static sample => new[] { sample, sample })];
        // The song is made at level 0.1, so the gain of leak / 0.1 brings it down to about 0.01 at
        // the microphone, half the level of an accented strum.
        var sound = Noise.Pink(bars * bar, 0.0005).MixedWith(RoomReverb.Apply(song).WithGain(leak / 0.1), after: 0.1);
        var notes = Notes("C", Strum.Standard);
        if (level > 0)
        {
            for (var beat = 0; beat < 4 * bars; beat++)
            {
                // The first beat of a bar has the full level and the others 70% of it, here 0.02
                // and 0.014.
                sound.Add(Strum.Play(notes, new NylonStrings(1).Play, bar / 4, seed: beat)
                    .WithStruckLevel(level * (beat % 4 == 0 ? 1 : 0.7)), beat * bar / 4);
            }
        }

        var judge = new ChordJudge(sound, 60, 76, frames);
        // During the first bars, the echo canceller adapts to the room.
        var counted = Enumerable.Range(2, bars - 2).Count(i => judge.FindAcceptance(notes, i * bar) < (i + 1) * bar);
        Assert.InRange(counted, least, most);
    }

    /// <summary>When the band begins, the echo canceller has only heard the four clicks of the count-in. The microphone
    /// may hear it louder than it is played. On a busy computer the output may stall before the third click is
    /// heard.</summary>
    [Theory]
    [InlineData("C", 0.6, 0.5)]
    [InlineData("F", 0.6, 0.5)]
    [InlineData("G7", 0.6, 0.5)]
    [InlineData("Am", 0.6, 0.5)]
    [InlineData("C", 0.4, 1.4)]
    [InlineData("G7", 0.4, 1.4)]
    [InlineData("Am", 0.4, 1.4)]
    [InlineData("C", 0.6, 0.5, 2)]
    [InlineData("G7", 0.6, 1.4, 0.3)]
    [InlineData("Am", 0.6, 0.5, 2)]
    public void RejectsTheFirstChordsOfASongFromALoudspeaker(
        string chord, double beat, double gain, double stallSeconds = 0)
    {
        const int beats = 10;
        var notes = Notes(chord, Strum.Standard);
        var song = PlayAfterCountIn(notes, beat, beats);
        // With a beat of 0.6 s the stall begins at 1.25 s. The third click starts at 1.2 s in the
        // song, but the delay of 0.1 s moves it to 1.3 s, just behind the start of the stall.
        var stall = new Dropouts(2 * beat + 0.05, stallSeconds);
        var late = stall.Apply(Sound.Silence(beats * beat).MixedWith(song, after: 0.1));
        var heard = Noise.Pink(beats * beat, 0.0005).MixedWith(RoomReverb.Apply(late).WithGain(gain));
        // The judge gets the song as it was before delay, stall, room and gain, and learns of the
        // stall only through the dropouts argument.
        var judge = new ChordJudge(heard, 60, 76, ToFrames(song), dropouts: stall);
        // The search starts where the clicks end and the first chord begins, at 2.4 s for a beat
        // of 0.6 s.
        Assert.Equal(double.PositiveInfinity, judge.FindAcceptance(notes, Clicks * beat));
    }

    /// <summary>When the computer is very busy, the song drops out too often to be removed.</summary>
    [Theory]
    [InlineData("C", 1)]
    [InlineData("F", 2)]
    [InlineData("G7", 3)]
    public void RejectsTheChordsOfASongThatDropsOutAllTheTime(string chord, int seed)
    {
        const double beat = 0.6;
        const int beats = 30;
        var notes = Notes(chord, Strum.Standard);
        var song = PlayAfterCountIn(notes, beat, beats);
        Dropouts dropouts = new(song.Length, seed, everySeconds: 0.4) { BufferedSamples = 2048 };
        var heard = Noise.Pink(beats * beat, 0.0005)
            .MixedWith(RoomReverb.Apply(dropouts.Apply(song)).WithGain(0.5), after: 0.01);
        var judge = new ChordJudge(heard, 60, 76, ToFrames(song), dropouts: dropouts);
        Assert.Equal(double.PositiveInfinity, judge.FindAcceptance(notes));
    }

    /// <summary>
    /// The instrument is the seed of NylonStrings, so each row stands for one particular set of
    /// strings.
    /// </summary>
    [Theory]
    [InlineData("C7", "C", 105)]
    [InlineData("G7", "G", 119)]
    public void RepeatingAChordIsNeverAcceptedAsASimilarOne(
        string played, string wanted, int instrument)
    {
        var judge = PlayRepeatedly(Notes(played, Strum.Standard), instrument, 60, 76);
        Assert.Equal(double.PositiveInfinity, judge.FindAcceptance(Notes(wanted, Strum.Standard)));
    }

    /// <summary>The chord before contains the note that is missing, which still rings a little.</summary>
    [Theory]
    [InlineData("Em", "Am", "C")]
    [InlineData("Gm", "C", "C7")]
    [InlineData("Dm", "G", "G7")]
    public void TheChordBeforeDoesNotCompleteAnother(string before, string played, string wanted)
    {
        const double beat = 0.55;
        const int instruments = 30;
        // Collects the seeds with a wrong acceptance instead of stopping at the first, so that a
        // failure lists each affected instrument.
        var accepted = Enumerable.Range(0, instruments).Where(seed =>
        {
            NylonStrings strings = new(seed);
            var sound = Noise.Pink(StrumStart + 2 * beat, 0.0005);
            sound.Add(Play(before, seed), StrumStart);
            sound.Add(Play(played, seed + 1), StrumStart + beat);
            ChordJudge judge = new(sound, 60, 76);
            // Searches only from the second strum on. In the first row, Am supplies the C and E of
            // a C chord, and the G could only come from the Em before it.
            return double.IsFinite(judge.FindAcceptance(Notes(wanted, Strum.Standard), StrumStart + beat));

            float[] Play(string chord, int strum) =>
                Strum.Play(Notes(chord, Strum.Standard), strings.Play, beat, strum).WithStruckLevel(0.07);
        });
        Assert.Empty(accepted);
    }

    /// <summary>Of a C major seventh, the string that isn't part of E minor fades first.</summary>
    [Theory]
    [InlineData(102)]
    [InlineData(113)]
    public void AFadingStringIsNotAcceptedAsAnotherChord(int instrument)
    {
        var judge = PlayRepeatedly(Strum.Notes(Strum.D, [3, 2, 1, 0]), instrument, 62, 78);
        // The two shapes differ only on the first string, fret 3 or 2, so the other three notes of
        // the wanted chord really sound.
        Assert.Equal(double.PositiveInfinity, judge.FindAcceptance(Strum.Notes(Strum.D, [2, 2, 1, 0])));
    }

    [Theory]
    [InlineData("white noise")]
    [InlineData("claps")]
    [InlineData("high voice")]
    public void AcceptsNoChordInNoise(string sound)
    {
        var judge = new ChordJudge(PitchlessSounds.Sounds[sound](1), 60, 76);
        Assert.All(Strum.Chords, chord =>
            Assert.Equal(double.PositiveInfinity, judge.FindAcceptance(Strum.Notes(Strum.Standard, chord.Frets))));
    }

    [Fact]
    public void EnergiesFollowAttackAndDecayWithinTheirRange()
    {
        const int hop = 512;
        var classifier = new PitchClassifier(hop);
        classifier.Set(Parameter.LowNote, 55);
        classifier.Set(Parameter.HighNote, 70);
        classifier.Set(Parameter.Attack, 0);
        classifier.Set(Parameter.Decay, 0.1f);
        classifier.Process(AdditiveString.Play(new Pluck { Note = 60, Seconds = 0.5 }).WithStruckLevel(0.1));
        var loud = classifier.Get(Parameter.BinEnergy + 60);
        Assert.True(loud > 10 * classifier.Get(Parameter.BinEnergy + 61));
        // Notes outside the range read exactly 0. The checks take the nearest ones, one below
        // LowNote and one above HighNote.
        Assert.Equal(0, classifier.Get(Parameter.BinEnergy + 54));
        Assert.Equal(0, classifier.Get(Parameter.BinEnergy + 71));

        // The analysis window has 8,192 samples. After the string has left it, the energy falls by 1/e every 0.1 s.
        classifier.Process(new float[16 * hop]);
        var before = classifier.Get(Parameter.BinEnergy + 60);
        // Rounds 0.1 s down to whole hops. At 44,100 samples per second that is 8 hops or 4,096
        // samples, about 0.093 s, so the energy falls to e^-0.93, about 0.4, and not to 1/e, about
        // 0.37.
        classifier.Process(new float[Sound.Rate / 10 / hop * hop]);
        Assert.Equal(0.4, classifier.Get(Parameter.BinEnergy + 60) / before, 0.02);
        classifier.Process(new float[5 * Sound.Rate]);
        // After long silence the energy of a note within the range settles near 1, not at the 0 of
        // the notes outside it.
        Assert.InRange(classifier.Get(Parameter.BinEnergy + 60), 0.5, 2);
    }

    /// <summary>Plays clicks, and then a chord on each beat.</summary>
    private static float[] PlayAfterCountIn(int[] notes, double beat, int beats)
    {
        var song = Sound.Silence(beats * beat);
        for (var i = 0; i < beats; i++)
        {
            // The count-in is part of beats: with 10 beats there are 4 clicks and 6 chords. The
            // index serves as the seed, so no two beats sound exactly alike.
            var played = i < Clicks
                ? Noise.White(0.03, 0.1, i) : Strum.Play(notes, WaveguideString.Play, beat, i).WithStruckLevel(0.1);
            song.Add(played, i * beat);
        }

        return song;
    }

    /// <summary>
    /// Doubles each mono sample into a stereo frame with equal channels: a, b becomes a, a, b, b.
    /// </summary>
    private static float[] ToFrames(float[] samples) =>
        [.. samples.SelectMany(static sample => new[] { sample, sample })];

    /// <summary>
    /// Builds 30 s of one chord, 40 strums 0.75 s apart, on strings that keep ringing from the same
    /// instrument. Callers then ask the judge for a chord that was never played.
    /// </summary>
    private static ChordJudge PlayRepeatedly(int[] notes, int instrument, int lowest, int end)
    {
        const double beat = 0.75;
        const int strums = 40;
        var strings = new NylonStrings(instrument);
        var sound = Noise.Pink(strums * beat, 0.0005);
        for (var i = 0; i < strums; i++)
            sound.Add(Strum.Play(notes, strings.Play, beat, seed: i).WithStruckLevel(0.07), i * beat);
        return new(sound, lowest, end);
    }

    /// <summary>
    /// First throws for a name that isn't in Strum.Chords, so a misspelt chord fails its test
    /// instead of passing as never accepted.
    /// </summary>
    private static int[] Notes(string chord, int[] strings) =>
        Strum.Notes(strings, Strum.Chords.First(known => known.Name == chord).Frets);
}
