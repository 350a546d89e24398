using ContentBuilder.Chords;

namespace ContentBuilder.Playing;

/// <summary>What somebody in the band plays, out of the chords and the tune.</summary>
internal static class Manner
{
    /// <summary>The figure's digits are notes of the chord, counted from the lowest that the player takes.</summary>
    public static IEnumerable<Played> Chords(Sheet sheet, string player, Figure figure, int lowest)
    {
        using var late = Sheet.Lateness(player);
        foreach (var stroke in figure.Strokes(sheet, player))
        {
            var tones = TonesFrom(stroke.Chord, lowest);
            var second = sheet.Second(stroke.Bar, stroke.At) + Next(late);
            foreach (var digit in stroke.Text.Where(char.IsAsciiDigit))
            {
                yield return new(second, stroke.Length, tones[digit - '1'], stroke.Strength(sheet))
                {
                    Voice = digit - '1',
                };
            }
        }
    }

    /// <summary>The figure's digits are steps above the chord's root: 1, 3, 5 and 8.</summary>
    public static IEnumerable<Played> Bass(Sheet sheet, string player, Figure figure, int lowest)
    {
        using var late = Sheet.Lateness(player, 0.004);
        foreach (var stroke in figure.Strokes(sheet, player))
        {
            var tones = TonesFrom(stroke.Chord, lowest);
            var root = lowest + (stroke.Chord.Pitch - lowest % 12 + 12) % 12;
            var second = sheet.Second(stroke.Bar, stroke.At) + Next(late);
            // Halfway through the bar another chord begins with its own root.
            var isNew = sheet.Bars[stroke.Bar].Chords
                .Any(chord => chord.At > 0 && Math.Abs(chord.At - stroke.At) < 1e-6);
            foreach (var step in stroke.Text.Where(char.IsAsciiDigit))
            {
                var pitch = step switch
                {
                    '5' when !isNew || stroke.Text.Length > 1 => root + 7 < lowest + 14 ? root + 7 : root - 5,
                    '3' when !isNew => tones.First(tone => tone > root),
                    '8' => root + 12,
                    _ => root,
                };
                yield return new(second, stroke.Length, pitch, stroke.Strength(sheet))
                {
                    Voice = step == '5' && stroke.Text.Length > 1 ? 1 : 0,
                };
            }
        }
    }

    /// <summary>Long notes around the words, and a few steps to the next one where the singer takes breath.</summary>
    public static IEnumerable<Played> Answers(Sheet sheet, string player, int lowest)
    {
        using var late = Sheet.Lateness(player);
        var scale = ScaleOf(sheet);
        var (pitch, hasAnswered) = (lowest + 7, false);
        for (var bar = 1; bar <= sheet.LastBar; bar++)
        {
            if (!sheet.HasPlayer(player, bar) || HasTune(sheet, player, bar))
                continue;
            var (beats, beat, loudness) = (sheet.Bars[bar].Metre.Beats, sheet.Beat(bar), sheet.Bars[bar].Loudness);
            var breath = BreathIn(sheet, bar);
            breath.Start = Math.Max(breath.Start, breath.End - 2);
            // Who answers each line soon tires everybody.
            var answers = !hasAnswered && bar < sheet.LastBar && breath.End - breath.Start >= 1;
            hasAnswered = answers;
            var chords = sheet.Bars[bar].Chords;
            for (var i = 0; i < chords.Length; i++)
            {
                var (at, end) = (chords[i].At, i + 1 < chords.Length ? chords[i + 1].At : beats);
                if (answers)
                    end = Math.Min(end, breath.Start);
                if (end <= at)
                    continue;
                pitch = Beside(sheet, bar, at, TonesFrom(chords[i].Name, lowest), pitch);
                yield return new(sheet.Second(bar, at) + Next(late), (end - at) * beat, pitch, 0.6 * loudness);
            }

            if (!answers)
                continue;
            var target = Beside(sheet, bar + 1, 0, TonesFrom(sheet.Chord(bar + 1, 0), lowest), pitch);
            var steps = (int)Math.Round((breath.End - breath.Start) * 2);
            var place = scale.FindIndex(note => note >= target);
            // Up or down to it, whichever begins closer to the last note, but not below what the instrument has.
            var way = scale[place - steps] >= lowest
                && Math.Abs(scale[place - steps] - pitch) <= Math.Abs(scale[place + steps] - pitch) ? -1 : 1;
            for (var i = 0; i < steps; i++)
            {
                yield return new(sheet.Second(bar, breath.Start + i / 2.0) + Next(late), beat / 2,
                    scale[place + way * (steps - i)], (0.75 + 0.15 * i / steps) * loudness);
            }

            pitch = target;
        }
    }

    /// <summary>The tune where it has no words, if this player is the first in the band.</summary>
    public static IEnumerable<Played> Tune(Sheet sheet, string player, int lowest)
    {
        const int voice = 8;
        using var late = Sheet.Lateness(player);
        for (var bar = 1; bar <= sheet.LastBar; bar++)
        {
            if (HasTune(sheet, player, bar))
            {
                foreach (var note in sheet.Bars[bar].Notes.Where(static note => !note.IsSung))
                {
                    yield return new(sheet.Second(bar, note.At) + Next(late), note.Beats * sheet.Beat(bar),
                        note.Pitch < lowest ? note.Pitch + 12 : note.Pitch, sheet.Bars[bar].Loudness)
                    {
                        Voice = voice,
                    };
                }
            }
        }
    }

    /// <summary>A chord, or several after so many beats, wherever the singer has ended a line.</summary>
    public static IEnumerable<Played> Calls(Sheet sheet, string player, int lowest, double[] beats)
    {
        using var late = Sheet.Lateness(player);
        for (var bar = 1; bar < sheet.LastBar; bar++)
        {
            var (start, end) = BreathIn(sheet, bar);
            if (!sheet.HasPlayer(player, bar) || end - start < 1 || start == 0)
                continue;
            foreach (var after in beats)
            {
                var second = sheet.Second(bar, start + after) + Next(late);
                var length = (beats.Length > 1 ? 0.3 : end - start) * sheet.Beat(bar);
                foreach (var (voice, tone) in TonesFrom(sheet.Chord(bar, start), lowest).Take(3).Index())
                    yield return new(second, length, tone, sheet.Bars[bar].Loudness) { Voice = voice };
            }
        }
    }

    /// <summary>With the singer, on the next note of the chord that is well below.</summary>
    public static IEnumerable<Played> Below(Sheet sheet, string player)
    {
        for (var bar = 1; bar <= sheet.LastBar; bar++)
        {
            if (sheet.HasPlayer(player, bar))
            {
                foreach (var note in sheet.Bars[bar].Notes.Where(static note => note.IsSung))
                {
                    yield return new(sheet.Second(bar, note.At), note.Beats * sheet.Beat(bar),
                        TonesFrom(sheet.Chord(bar, note.At), 48).Last(tone => tone <= note.Pitch - 3),
                        sheet.Bars[bar].Loudness)
                    {
                        IsSlur = note.IsSlur,
                    };
                }
            }
        }
    }

    /// <summary>The same tune, begun some bars later. Where it meets another chord, its strong notes give way to
    /// that.</summary>
    public static IEnumerable<Played> Later(Sheet sheet, string player, int bars)
    {
        for (var bar = 1 + bars; bar < sheet.LastBar; bar++)
        {
            if (!sheet.HasPlayer(player, bar))
                continue;
            var (strong, instead) = (0, 0);
            foreach (var note in sheet.Bars[bar - bars].Notes.Where(static note => note.IsSung))
            {
                var chord = sheet.Chord(bar, note.At);
                if (sheet.Bars[bar].Metre.Weight(note.At) == 1)
                {
                    (strong, instead) = (note.Pitch, chord == sheet.Chord(bar - bars, note.At) ? note.Pitch
                        : TonesFrom(chord, note.Pitch - 4).MinBy(tone => Math.Abs(tone - note.Pitch)));
                }

                yield return new(sheet.Second(bar, note.At), note.Beats * sheet.Beat(bar),
                    note.Pitch == strong ? instead : note.Pitch, sheet.Bars[bar].Loudness)
                {
                    IsSlur = note.IsSlur,
                };
            }
        }
    }

    private static bool HasTune(Sheet sheet, string player, int bar) =>
        sheet.Bars[bar].Band.FirstOrDefault() == player && sheet.Bars[bar].Notes.Any(static note => !note.IsSung);

    /// <summary>The chord's notes from this one up.</summary>
    private static int[] TonesFrom(ChordName chord, int lowest)
    {
        var tones = Tuning.Standard.Notes(chord).Select(static note => note % 12).ToHashSet();
        return [.. Enumerable.Range(lowest, 36).Where(note => tones.Contains(note % 12))];
    }

    /// <summary>All notes that the tune and the chords have.</summary>
    private static List<int> ScaleOf(Sheet sheet)
    {
        var tones = sheet.Bars
            .SelectMany(static bar => bar.Notes.Select(static note => note.Pitch)
                .Concat(bar.Chords.SelectMany(static chord => Tuning.Standard.Notes(chord.Name))))
            .Select(static note => note % 12)
            .GroupBy(static note => note).OrderByDescending(static note => note.Count()).Take(7)
            .Select(static note => note.Key).ToHashSet();
        return [.. Enumerable.Range(30, 70).Where(note => tones.Contains(note % 12))];
    }

    /// <summary>The longest time in a bar in which no new note is sung, from one beat after the last.</summary>
    private static (double Start, double End) BreathIn(Sheet sheet, int bar)
    {
        double[] notes = [-1, .. sheet.Bars[bar].Notes.Select(static note => note.At), sheet.Bars[bar].Metre.Beats];
        return notes.Zip(notes.Skip(1), static (note, next) => (Math.Ceiling(note + 1), next))
            .MaxBy(static breath => breath.next - breath.Item1);
    }

    /// <summary>A near note of the chord that neither stands still nor doubles the singer.</summary>
    private static int Beside(Sheet sheet, int bar, double at, int[] tones, int pitch)
    {
        var sung = sheet.Bars[bar].Notes.Where(note => note.At <= at + 1e-6).Select(static note => note.Pitch % 12)
            .LastOrDefault(-1);
        return tones.Take(6).MinBy(tone =>
            Math.Abs(tone - pitch) + (tone == pitch ? 4 : 0) + (tone % 12 == sung ? 3 : 0));
    }

    private static double Next(IEnumerator<double> late) => late.MoveNext() ? late.Current : 0;
}
