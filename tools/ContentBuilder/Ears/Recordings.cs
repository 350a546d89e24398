using ContentBuilder.Chords;
using ContentBuilder.Playing;
using ContentBuilder.Strings;
using Tirro.EarTraining;

namespace ContentBuilder.Ears;

/// <summary>The band of the ear training: who plays, and everything that each of them can play.</summary>
internal static class Recordings
{
    private const int Octave = 12;
    private const double ChordSeconds = (double)Recording.ChordLength / Track.Rate;

    /// <summary>From the rest to the highest note of the course.</summary>
    private const int LowestMelody = 47, MelodyNotes = 31, PartsOfNote = 4;

    private static readonly string[] Roots = ["C", "Db", "D", "Eb", "E", "F", "F#", "G", "Ab", "A", "Bb", "B"];

    private static readonly Pluck Hammer = new(0)
    {
        Brightness = 1500, Damping = 0.5, Position = 0.12, Seconds = 2, Scrape = 0.02,
    };

    private static readonly Pluck Thick = new(0) { Brightness = 800, Damping = 0.7, Position = 0.2, Seconds = 2 };

    public static Recording Piano { get; } =
        Chords("piano", ["major_60", "major_64", "major_55", "minor_60", "minor_63", "minor_55"], PlayPiano);

    /// <summary>As the learner's own hands play them. The second way adds a soft stroke up.</summary>
    public static Recording Ukulele { get; } =
        Chords("ukulele", ["major_60", "major_72", "minor_60", "minor_72"], PlayUkulele);

    public static Recording Bass { get; } = Recording.Of(
        new("bass") { Features = ["bass"], StartingRoot = 40, NumSteps = 2 * Octave }, Recording.ChordLength,
        Enumerable.Range(40, 2 * Octave).Select(static note => (Func<float[]>)(() =>
        {
            StringInstrument bass = new(Body.Bass);
            bass.Pluck(0, 0, Thick with { Note = note });
            return AsLoud(bass.Sound(ChordSeconds), -27);
        })));

    /// <summary>Two bars of soft hands: a box on the beat, brushes between.</summary>
    public static Recording Percussion { get; } = Recording.Of(
        new("percussion") { Features = ["beat"], StartingRoot = 0, NumSteps = 4 }, Recording.ChordLength,
        Enumerable.Range(0, 4).Select(static beat => (Func<float[]>)(() =>
        {
            var sound = Track.Silence(ChordSeconds);
            sound.Add(Playing.Percussion.Get(beat % 2 == 0 ? "box" : "tap"), 0, beat % 2 == 0 ? 0.5 : 0.4);
            sound.Add(Playing.Percussion.Get("shaker"), ChordSeconds / 2, 0.35);
            if (beat == 3)
                sound.Add(Playing.Percussion.Get("shaker"), ChordSeconds * 3 / 4, 0.2);
            return sound.Level(0.05);
        })));

    /// <summary>Its first note is a rest.</summary>
    public static Recording Melody { get; } = Recording.Of(
        new("melody")
        {
            Features = ["note"], StartingRoot = LowestMelody, NumSteps = MelodyNotes, Subdivide = PartsOfNote,
        },
        Recording.NoteLength,
        Enumerable.Range(LowestMelody, MelodyNotes).Select(static note => (Func<float[]>)(() => MelodyNote(note))));

    public static Recording[] All { get; } = [Piano, Ukulele, Bass, Percussion, Melody];

    /// <summary>Features tell the kind and the top note of the chord on C.</summary>
    private static Recording Chords(string name, string[] features, Func<int, int, bool, float[]> play) => Recording.Of(
        new(name) { Features = features, StartingRoot = 0, NumSteps = Octave }, Recording.ChordLength,
        from feature in features
        from root in Enumerable.Range(0, Octave)
        let top = int.Parse(feature.Split('_')[1]) + root
        select (Func<float[]>)(() => AsLoud(Room.Parlour.Mono(play(top, root, feature.Contains("minor")), 0.12), -26)));

    private static float[] PlayPiano(int top, int root, bool isMinor)
    {
        StringInstrument piano = new(Body.Board);
        foreach (var (i, note) in NotesBelow(top, root, isMinor).Take(4).Index())
            piano.Pluck(i, 0, Hammer with { Note = note, Strength = i == 0 ? 1 : 0.75 });
        var sound = piano.Sound(ChordSeconds);
        // What its board does far below any note is heard by nobody, and only pushes loudspeakers.
        Filter.LowCut(50).Pass(sound, sound);
        return sound;
    }

    private static float[] PlayUkulele(int top, int root, bool isMinor)
    {
        StringInstrument ukulele = new(Body.Ukulele);
        var notes = Tuning.Standard.Notes(new(Roots[root], isMinor ? "m" : ""));
        ukulele.Strum(notes, 0, StrokeKind.Down, 1, root);
        if (top - root > 60)
            ukulele.Strum(notes, ChordSeconds / 2, StrokeKind.Up, 0.6, root);
        return ukulele.Sound(ChordSeconds);
    }

    private static IEnumerable<int> NotesBelow(int top, int root, bool isMinor) =>
        Enumerable.Range(0, 2 * Octave).Select(step => top - step)
            .Where(note => ((note - root) % Octave) is var step && (step is 0 or 7 || step == (isMinor ? 3 : 4)));

    private static float[] MelodyNote(int note)
    {
        const int length = Recording.NoteLength * PartsOfNote;
        if (note == LowestMelody)
            return new float[length];
        const double seconds = (double)length / Track.Rate;
        var sound = AsLoud(Tones.Clarinet.Sound([new(0, seconds, note, 1)], seconds), -21);
        for (var joint = Recording.NoteLength; joint < length; joint += Recording.NoteLength)
            EvenOut(sound, joint - Recording.Joint);
        return sound;
    }

    /// <summary>As loud to the ear, in LUFS: high notes need less than low ones.</summary>
    private static float[] AsLoud(float[] sound, double wanted)
    {
        var gain = (float)Loudness.Gain(wanted - Loudness.Of(sound));
        for (var i = 0; i < sound.Length; i++)
            sound[i] *= gain;
        return sound;
    }

    /// <summary>Where a held note continues, two equal sounds are crossfaded as if they were different ones, and would
    /// be heard louder.</summary>
    private static void EvenOut(float[] sound, int joint)
    {
        for (var i = -Recording.Joint; i < Recording.Joint; i++)
        {
            var t = (float)i / Recording.Joint;
            sound[joint + i] /= ProgressionSynth.GetFadeInGain(t) + ProgressionSynth.GetFadeOutGain(t);
        }
    }
}
