/*
 * Converts note and harmony elements to the objects that GetElement puts into a bar. A harmony's
 * name is put together from the text of its kind, its degree and its bass.
 * StringInstrumentDefinition uses this name as the chord type, so a change in GetChordName also
 * changes the names under which chords are found. Missing elements get default values, but a
 * number that is present and can't be parsed throws.
 */
using System.Xml.Linq;
using MusicXml.Domain;

namespace MusicXml;

public static partial class MusicXmlParser
{
    public static Note GetNote(XElement node)
    {
        var tie = Note.TieType.None;
        foreach (var tied in node.Elements("notations").Elements("tied"))
        {
            // A note between two tied ones has both a stop and a start, in either order. From
            // None, "stop" gives Stop, and "start" then turns it into Continue.
            tie = (AttributeAsString(tied, "type", ""), tie) switch
            {
                ("start", Note.TieType.Stop) or ("stop", Note.TieType.Start) => Note.TieType.Continue,
                ("start", _) => Note.TieType.Start,
                ("stop", _) => Note.TieType.Stop,
                _ => Note.TieType.None,
            };
        }

        return new()
        {
            Type = NodeAsString(node.Element("type"), ""), Voice = NodeAsInt(node.Element("voice"), -1),
            Duration = NodeAsInt(node.Element("duration"), -1), Staff = NodeAsInt(node.Element("staff"), -1),
            Lyric = GetLyric(node), Pitch = GetPitch(node), Tie = tie,
            IsChordTone = node.Element("chord") is not null, IsRest = node.Element("rest") is not null,
            Instrument = node.Element("instrument") is { } instrument ? AttributeAsString(instrument, "id", "") : null,
        };
    }

    public static Lyric GetLyric(XElement note)
    {
        var lyric = note.Element("lyric");
        // The result is never null: a note without a lyric gets Syllabic.None and a null text. If
        // there are several lyrics, the first one counts.
        return new()
        {
            Syllabic = NodeAsString(lyric?.Element("syllabic"), "") switch
            {
                "begin" => Syllabic.Begin,
                "single" => Syllabic.Single,
                "end" => Syllabic.End,
                "middle" => Syllabic.Middle,
                _ => Syllabic.None,
            },
            Text = lyric?.Element("text")?.Value,
        };
    }

    /// <summary>
    /// Null if the note has no pitch element. A missing step leaves the default character, but an
    /// empty one throws, as it has no first character to take.
    /// </summary>
    public static Pitch? GetPitch(XElement note) => note.Element("pitch") is not { } pitch ? null : new()
    {
        Step = pitch.Element("step") is not { } step ? default
            : step.Value.Length > 0 ? step.Value[0] : throw new FormatException("A pitch has an empty step."),
        Alter = NodeAsInt(pitch.Element("alter"), 0), Octave = NodeAsInt(pitch.Element("octave"), 0),
    };

    public static Harmony GetHarmonyElement(XElement node)
    {
        var root = node.Element("root");
        var bass = node.Element("bass");
        var kind = node.Element("kind");
        var frame = node.Element("frame");
        Harmony harmony = new()
        {
            Root = NodeAsString(root?.Element("root-step"), ""), Alter = GetAccidental(root?.Element("root-alter")),
            Kind = NodeAsString(kind, ""),
            Bass = bass?.Element("bass-step") is { } step
                ? new() { Root = step.Value, Alter = GetAccidental(bass.Element("bass-alter")) } : null,
            Offset = new(NodeAsInt(node.Element("offset"), 0)),
        };
        // The name is set after the initializer because it needs the finished bass. A missing text
        // splits into one empty string, so nameParts always has a first element.
        harmony.Name = GetChordName(
            AttributeAsString(kind, "text", "").Split('-'), node.Element("degree"), harmony.Bass);
        // Without a frame element the harmony keeps its initial ChordFrame, which has no notes, so
        // the chord ends up with all strings muted.
        if (frame is not null)
            harmony.Frame = GetFrame([.. frame.Elements()]);
        return harmony;
    }

    /// <summary>Returns the diagram of these elements.</summary>
    internal static Harmony.ChordFrame GetFrame(XElement[] parts) => new()
    {
        StringCount = NodeAsInt(Array.Find(parts, static part => part.Name == "frame-strings"), 0),
        FretCount = NodeAsInt(Array.Find(parts, static part => part.Name == "frame-frets"), 0),
        Notes = [.. parts.Where(static part => part.Name == "frame-note").Select(static note =>
            new Harmony.ChordFrame.Note
            {
                String = NodeAsInt(note.Element("string"), 0), Fret = NodeAsInt(note.Element("fret"), 0),
                Fingering = NodeAsInt(note.Element("fingering"), 0),
            })],
    };

    /// <summary>Returns the chord's name. The part after a dash, which distinguishes diagrams of the same chord, stays
    /// at the end.</summary>
    private static string GetChordName(string[] nameParts, XElement? degree, Harmony.BassNote? bass)
    {
        var name = nameParts[0];
        var value = degree?.Element("degree-value");
        // An empty name is replaced by the degree: type "add" and value 9 give "add9". Otherwise
        // only a lowered degree is appended: "m7" with an alter of 5 by -1 gives "m7b5". Other
        // degrees leave the name as it is.
        if (degree?.Element("degree-type")?.Value is { } type)
        {
            if (name.Length == 0)
                name = type + NodeAsInt(value, 0);
            else if (type == "alter" && NodeAsInt(degree.Element("degree-alter"), 0) == -1)
                name += "b" + NodeAsInt(value, 0);
        }

        if (bass is not null)
            name += "/" + bass.Name;
        // The variant must come after degree and bass: "m7-2" with a lowered 5 and bass G becomes
        // "m7b5/G-2".
        return nameParts.Length > 1 ? name + "-" + nameParts[1] : name;
    }

    /// <summary>
    /// A missing element gives an empty text, so that root and accidental join to a plain "C"; -1
    /// gives "Cb".
    /// </summary>
    private static string GetAccidental(XElement? alter) => alter is null ? "" : alter.Value == "-1" ? "b" : "#";
}
