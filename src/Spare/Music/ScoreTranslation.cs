/*
 * Transpose rewrites a pitch in place by way of a single semitone number, while Filter lazily
 * passes on a sequence without changing its elements.
 */
using MusicXml.Domain;

namespace Modules.Content.Music;

/// <summary>Transposes and simplifies scores.</summary>
public static class ScoreTranslation
{
    /// <summary>The size of an octave in semitones.</summary>
    private const int OctaveSize = 12;

    /// <summary>The notes in semitones above C.</summary>
    private static readonly (char Letter, int Semitone)[] NaturalNotes =
        [('C', 0), ('D', 2), ('E', 4), ('F', 5), ('G', 7), ('A', 9), ('B', 11)];

    /// <summary>Transposes a pitch. The result has sharps, not flats.</summary>
    public static void Transpose(Pitch pitch, IMusicTranslator translator)
    {
        // B in octave 4 is 11 + 48 = 59. A translator that adds 7 gives 66, so semitone 6 of
        // octave 5, which becomes F with an alter of 1.
        var translated = translator.TranslatePitch(SemitoneOf(pitch.Step) + OctaveSize * pitch.Octave + pitch.Alter);
        var semitone = translated % OctaveSize;
        // Finds the nearest natural note at or below the semitone, which relies on the ascending
        // order of the table.
        var step = NaturalNotes.LastOrDefault(step => step.Semitone <= semitone, NaturalNotes[0]);
        pitch.Step = step.Letter;
        pitch.Alter = semitone - step.Semitone;
        pitch.Octave = translated / OctaveSize;
    }

    /// <summary>Removes harmonies that repeat the previous one.</summary>
    public static IEnumerable<MeasureElement> Filter(IEnumerable<MeasureElement> elements)
    {
        string? last = null;
        foreach (var element in elements)
        {
            if (element.Element is Harmony harmony)
            {
                // Other elements in between don't reset the comparison: of C, note, C the second C
                // is dropped, but C, G, C stays whole.
                if (harmony.Chord == last)
                    continue;
                last = harmony.Chord;
            }

            yield return element;
        }
    }

    private static int SemitoneOf(char letter)
    {
        foreach (var step in NaturalNotes)
        {
            if (step.Letter == letter)
                return step.Semitone;
        }

        Log.Error($"Step '{letter}' not found");
        throw new KeyNotFoundException($"There is no note {letter}.");
    }
}
