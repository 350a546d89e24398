/*
 * Spells a chord symbol for reading aloud, by joining its base note to a word for its type.
 */
using Orvo.Music.Chord;

namespace Tirro.PlayAlong;

/// The names of chords as one says them.
internal static class ChordNames
{
    public static string Spell(string chord)
    {
        // The replacement is case-sensitive, so "Bb" becomes "B♭" and keeps its capital.
        var root = ChordDefinition.BaseNoteForChord(chord).Replace('#', '♯').Replace('b', '♭');
        return ChordDefinition.TypeForChord(chord) switch
        {
            "" => root + " major",
            "m" => root + " minor",
            "dim" => root + " diminished",
            "aug" => root + " augmented",
            var type => root + type,
        };
    }
}
