/*
 * Makes short sounds from plucked and strummed strings, chimes and, for the stamp, computed noise
 * and sines. Pieces only pairs names with functions, so a sound is computed when its Render is
 * called. Mix and Strums level the strings before they add the chimes, and every sound then passes
 * through Finish for the same room, fade and level.
 */
using ContentBuilder.Strings;

namespace ContentBuilder.Sounds;

/// <summary>Short sounds that the application plays by their names.</summary>
internal static class Effects
{
    private const int Stars = 16;

    private static readonly int[] Pentatonic = [0, 2, 4, 7, 9];

    private static readonly int[] C = [67, 60, 64, 72], HighC = [67, 64, 72, 76];

    private static readonly int[] F = [69, 60, 65, 69], G = [67, 62, 67, 71];

    public static IEnumerable<Piece> Pieces =>
    [
        new("in-tune", static () => [Mix(1.6, [], (0, 79), (0.09, 84))]),
        Effect("ShortCompletion", static () => Mix(1.9, Run(0.085, 60, 64, 67), (0.26, 84))),
        Effect("QuizCorrect1", static () => Mix(1.2, Run(0.09, 67, 72), (0.09, 84))),
        Effect("QuizWrong2", QuizWrong),
        Effect("UkeFanfare_PitchUp", static () => Strums(2.8, (0, C), (0.2, C), (0.4, F), (0.7, G), (1.0, HighC))),
        Effect("UnitComplete",
            static () => Mix(3.2, Run(0.11, 60, 64, 67, 72, 76), (0.55, 84), (0.66, 88), (0.77, 91))),
        Effect("DiplomaClaimed", static () => Strums(3.4, (0, F), (0.28, F), (0.42, G), (0.84, HighC), (1.26, HighC))),
        Effect("ModuleComplete", static () => Mix(2.8, Run(0.1, 65, 69, 72, 67, 71, 74, 72), (0.7, 84), (0.8, 91))),
        Effect("Stamp", Stamp),
        .. Enumerable.Range(1, Stars).Select(static star => Effect($"Starpluck_{star}", () => Star(star))),
    ];

    /// <summary>
    /// One channel, placed below effects; in-tune is built without this, as its path has no such
    /// folder.
    /// </summary>
    private static Piece Effect(string name, Func<float[]> render) => new("effects/" + name, () => [render()]);

    /// <summary>Notes one after the other, each on the next string.</summary>
    private static (double, int)[] Run(double step, params int[] notes) =>
        [.. notes.Select((note, i) => (i * step, note))];

    /// <summary>
    /// A pluck's index picks its string, so the five notes of UnitComplete use strings 0, 1, 2, 3
    /// and 0 again. Without plucks, as for in-tune, the silence stays and the chimes stand alone.
    /// The strings are levelled first, so that a chime's 0.16 is set against a known loudness.
    /// </summary>
    private static float[] Mix(
        double seconds, (double Second, int Note)[] plucks, params (double Second, int Note)[] chimes)
    {
        var sound = Track.Silence(seconds);
        if (plucks.Length > 0)
        {
            StringInstrument ukulele = new(Body.Ukulele);
            for (var i = 0; i < plucks.Length; i++)
            {
                ukulele.Pluck(i % 4, plucks[i].Second,
                    new(plucks[i].Note) { Seconds = seconds, Brightness = 3200, Seed = i });
            }

            sound = ukulele.Sound(seconds).Level(0.2);
        }

        foreach (var (second, note) in chimes)
            sound.Add(Chime.Strike(note), second, 0.16);
        return Finish(sound);
    }

    /// <summary>
    /// The last stroke is the strongest, and the chimes follow it: in the fanfare it falls at 1.0,
    /// so they begin at 1.04 and 1.14. At least one strum is needed, or strums[^1] throws.
    /// </summary>
    private static float[] Strums(double seconds, params (double Second, int[] Notes)[] strums)
    {
        StringInstrument ukulele = new(Body.Ukulele);
        for (var i = 0; i < strums.Length; i++)
            ukulele.Strum(strums[i].Notes, strums[i].Second, StrokeKind.Down, i == strums.Length - 1 ? 1.2 : 0.9, i);
        var sound = ukulele.Sound(seconds).Level(0.22);
        sound.Add(Chime.Strike(84), strums[^1].Second + 0.04, 0.1);
        sound.Add(Chime.Strike(91), strums[^1].Second + 0.14, 0.08);
        return Finish(sound);
    }

    /// <summary>Two stopped strings that go down: friendly, but not what was asked for.</summary>
    private static float[] QuizWrong()
    {
        StringInstrument ukulele = new(Body.Ukulele);
        ukulele.Pluck(0, 0, new(63) { Damping = 6, Brightness = 1500, Seconds = 0.6 });
        ukulele.Pluck(1, 0.14, new(60) { Damping = 5, Brightness = 1300, Seconds = 0.8 });
        return Finish(ukulele.Sound(0.9));
    }

    /// <summary>A rubber stamp comes down on paper on a wooden table.</summary>
    private static float[] Stamp()
    {
        var sound = Track.Silence(0.45);
        Random chance = new(5);
        double paper = 0;
        for (var i = 0; i < sound.Length; i++)
        {
            var time = (double)i / Track.Rate;
            // Moves 0.3 of the way to each new random value, which dulls the noise.
            paper += 0.3 * (chance.NextDouble() * 2 - 1 - paper);
            // The phase grows by 95 + 49.5 * exp(-45 * time) turns a second, so the thump drops
            // from about 145 Hz to 95 Hz.
            var thump = Math.Sin(2 * Math.PI * (95 * time + 1.1 * (1 - Math.Exp(-time * 45)))) * Math.Exp(-time * 17);
            var table = Math.Sin(2 * Math.PI * 310 * time) * Math.Exp(-time * 42);
            sound[i] = (float)((thump + 0.35 * table + 0.9 * paper * Math.Exp(-time * 75)) * Math.Min(1, time / 0.001));
        }

        return Finish(sound);
    }

    /// <summary>Each star is one step higher.</summary>
    private static float[] Star(int star)
    {
        // Five steps make an octave: star 6 gives 60 + 12 + 0 = 72, and star 16 gives 60 + 36 + 0
        // = 96, with the chime 12 higher.
        var note = 60 + 12 * ((star - 1) / Pentatonic.Length) + Pentatonic[(star - 1) % Pentatonic.Length];
        return Mix(1.1, [(0, note)], (0.01, note + 12));
    }

    /// <summary>
    /// The level comes last, since the room and the fade both change the sound.
    /// </summary>
    private static float[] Finish(float[] sound) => Room.Parlour.Mono(sound, 0.25).FadeOut(0.25).Level(0.2);
}
