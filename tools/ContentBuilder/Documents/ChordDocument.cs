/*
 * Nests a chord symbol with a fret diagram for each root in the measure of its chord type.
 * ChordShapes.Types sets the order of the measures and ChordName.Roots the order within them,
 * while the tuning supplies the frets and fingers.
 */
using System.Xml.Linq;
using ContentBuilder.Chords;

namespace ContentBuilder.Documents;

/// <summary>Writes the diagrams of all chords in a tuning as a MusicXML score, with a measure for each type of
/// chord.</summary>
internal static class ChordDocument
{
    /// <summary>
    /// Needs an entry for each type in ChordShapes.Types, or the lookup in Harmony throws. Types
    /// may share a kind, as "7" and "7b5" do; the text attribute in Harmony keeps them apart.
    /// </summary>
    private static readonly Dictionary<string, string> Kinds = new()
    {
        [""] = "major", ["m"] = "minor", ["7"] = "dominant", ["m7"] = "minor-seventh", ["maj7"] = "major-seventh",
        ["6"] = "major-sixth", ["sus4"] = "suspended-fourth", ["dim7"] = "diminished-seventh", ["aug"] = "augmented",
        ["m6"] = "minor-sixth", ["dim"] = "diminished", ["m7b5"] = "half-diminished", ["aug7"] = "augmented-seventh",
        ["sus2"] = "suspended-second", ["7sus4"] = "suspended-fourth", ["add9"] = "major-ninth", ["7b5"] = "dominant",
    };

    public static string Write(Tuning tuning)
    {
        // Only the first measure states the tuning. In the others the null adds nothing, as
        // XElement ignores null content.
        var measures = ChordShapes.Types.Select((type, i) => new XElement("measure", new XAttribute("number", i + 1),
            i == 0 ? Words("tuning = " + string.Join(' ', tuning.Strings)) : null,
            ChordName.Roots.Select(root => Harmony(tuning, new(root, type)))));
        return new XElement("score-partwise", new XAttribute("version", "3.1"),
            new XElement("part-list",
                new XElement("score-part", new XAttribute("id", "P1"), new XElement("part-name", "Ukulele"))),
            new XElement("part", new XAttribute("id", "P1"), measures)).ToString(SaveOptions.DisableFormatting);
    }

    private static XElement Words(string text) =>
        new("direction", new XElement("direction-type", new XElement("words", text)));

    private static XElement Harmony(Tuning tuning, ChordName chord)
    {
        var shape = tuning.Shape(chord);
        var root = new XElement("root", new XElement("root-step", chord.Root[..1]));
        // Any second character other than a sharp counts as a flat: "F#" gives F and 1, "Bb" gives
        // B and -1.
        if (chord.Root.Length > 1)
            root.Add(new XElement("root-alter", chord.Root[1] == '#' ? 1 : -1));
        // A string without a finger, numbered 0, still gets its fret but no fingering element.
        return new("harmony", root, new XElement("kind", new XAttribute("text", chord.Type), Kinds[chord.Type]),
            new XElement("frame", new XElement("frame-strings", 4), new XElement("frame-frets", 5),
                // Diagrams count from the other side: their first string is the one nearest to the floor.
                Enumerable.Range(0, 4).Select(i => new XElement("frame-note", new XElement("string", i + 1),
                    new XElement("fret", shape.Fret(3 - i)),
                    shape.Finger(3 - i) > 0 ? new XElement("fingering", shape.Finger(3 - i)) : null))));
    }
}
