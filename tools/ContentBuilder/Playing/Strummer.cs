/*
 * Renders the ukulele as one track. Play first strums what Strokes yields, then plucks the bars
 * that have picked strings, all into the same StringInstrument, which mixes them at the end. Both
 * loops draw from one lateness sequence, so changing their order or skipping differently shifts
 * the timing of all that follows.
 */
using ContentBuilder.Chords;
using ContentBuilder.Strings;

namespace ContentBuilder.Playing;

/// <summary>The learner's own part: the ukulele, as the patterns have it.</summary>
internal sealed class Strummer(Sheet sheet, IReadOnlyDictionary<string, Pattern> patterns)
{
    private const string Name = "ukulele";

    /// <summary>Strummed or picked, as the song shows it.</summary>
    public float[] Play()
    {
        StringInstrument ukulele = new(Body.Ukulele);
        using var late = Sheet.Lateness(Name, 0.005);
        var seed = 0;
        foreach (var (bar, at, kind, strength) in Strokes())
        {
            // Picked bars are left to the loop below, but the closing stroke in the last bar
            // sounds even if that bar is picked. Skipped strokes use up neither a lateness nor a
            // seed.
            if (sheet.Bars[bar].Picked.Length > 0 && bar < sheet.LastBar)
                continue;
            late.MoveNext();
            ukulele.Strum(NotesAt(bar, at), sheet.Second(bar, at) + late.Current, kind, strength, seed++);
        }

        for (var bar = 1; bar < sheet.LastBar; bar++)
        {
            for (var i = 0; i < sheet.Bars[bar].Picked.Length; i++)
            {
                late.MoveNext();
                // Picks are spread evenly over the bar: 8 picks in 4 beats fall on 0, 0.5, 1 and
                // so on.
                var at = (double)i * sheet.Bars[bar].Metre.Beats / sheet.Bars[bar].Picked.Length;
                var picked = sheet.Bars[bar].Picked[i];
                ukulele.Pluck(picked, sheet.Second(bar, at) + late.Current, new(NotesAt(bar, at)[picked])
                {
                    Strength = (i == 0 ? 1.1 : 1) * sheet.Bars[bar].Loudness, Brightness = 2400, Damping = 0.7,
                    Seed = i % 3, Seconds = 3,
                });
            }
        }

        return ukulele.Sound(sheet.Seconds);
    }

    /// <summary>Where the hand meets the strings. The last chord is left to ring.</summary>
    public IEnumerable<(int Bar, double At, StrokeKind Kind, double Strength)> Strokes()
    {
        // Beats played since the present pattern began; it returns to 0 when the strum changes.
        var beats = 0.0;
        for (var bar = 1; bar < sheet.LastBar; bar++)
        {
            var (pattern, metre) = (patterns["strum-" + sheet.Bars[bar].Strum], sheet.Bars[bar].Metre);
            // Long patterns continue in the next bar.
            beats = sheet.Bars[bar].Strum == sheet.Bars[bar - 1].Strum ? beats % pattern.Beats : 0;
            var step = pattern.Beats / pattern.Strokes.Length;
            // The small margin keeps rounding in the summed steps from adding a stroke on the bar
            // line.
            for (var at = 0.0; at < metre.Beats - 1e-6; at += step)
            {
                // With 16 strokes in 8 beats a step is 0.5, so beat 1.5 of the second 4-beat bar
                // is stroke (4 + 1.5) / 0.5 = 11.
                var stroke = (int)Math.Round((beats + at) / step) % pattern.Strokes.Length;
                if (pattern.Strokes[stroke] is var (kind, strength))
                    yield return (bar, at, kind, strength * sheet.Bars[bar].Loudness);
            }

            beats += metre.Beats;
        }

        yield return (sheet.LastBar, 0, StrokeKind.Down, 1);
    }

    private int[] NotesAt(int bar, double at) => Tuning.Standard.Notes(sheet.Chord(bar, at));
}
