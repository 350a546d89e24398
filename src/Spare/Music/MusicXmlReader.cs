/*
 * Walks the score with a forward-only reader and builds the result in document order.
 * GetScoreFromXml steps into the containers and loads each other element whole for ReadElement,
 * which stores it in the score or in the measure opened last. The part list has to come before the
 * parts, because a part is looked up by id among those already listed.
 */
using System.Globalization;
using System.Xml;
using System.Xml.Linq;
using MusicXml.Domain;
using static MusicXml.MusicXmlParser;

namespace MusicXml;

/// <summary>Reads long MusicXML scores as a stream, with only one note or chord in memory as XML. Unlike
/// <see cref="MusicXmlParser"/>, it gives each part its own instruments, reads all directions, and keeps the names of
/// chords, without their bass.</summary>
public static class MusicXmlReader
{
    public static Score GetScoreFromXml(string xml)
    {
        Score score = new();
        Part? part = null;
        Measure measure = new();
        using var reader = CreateReader(xml);
        while (!reader.EOF)
        {
            switch (reader.NodeType == XmlNodeType.Element ? reader.Name : "")
            {
                // End tags and text land here as well. Containers are only entered, so their
                // children come up one by one in later rounds.
                case "" or "score-partwise" or "part-list":
                    reader.Read();
                    break;
                case "part":
                    // With an id that isn't listed this is null, and the measures that follow are
                    // read but added to no part.
                    part = score.Parts.Find(listed => listed.Id == reader.GetAttribute("id"));
                    reader.Read();
                    break;
                case "measure":
                    measure = new() { Width = GetWidth(reader.GetAttribute("width")) };
                    part?.Measures.Add(measure);
                    reader.Read();
                    break;
                default:
                    // ReadFrom already moves the reader past the element, so another Read here
                    // would skip the next sibling.
                    ReadElement((XElement)XNode.ReadFrom(reader), measure, score);
                    break;
            }
        }

        return score;
    }

    private static void ReadElement(XElement element, Measure measure, Score score)
    {
        switch (element.Name.ToString())
        {
            case "movement-title":
                score.MovementTitle = element.Value;
                break;
            case "score-part":
                score.Parts.Add(new()
                {
                    Id = GetRequiredAttribute(element, "id"), Name = NodeAsString(element.Element("part-name"), ""),
                    Instruments = GetInstruments(element),
                });
                break;
            case "attributes":
                // Only the first attributes of a measure count; later ones aren't even parsed.
                measure.Attributes ??= GetAttributes(element);
                break;
            case "direction":
                // If a measure has several tempos, the last one wins.
                foreach (var tempo in element.Descendants("sound").Attributes("tempo"))
                    measure.Tempo = int.Parse(tempo.Value, CultureInfo.InvariantCulture);
                foreach (var words in element.Descendants("words"))
                    ReadDirection(words.Value, measure, score);
                break;
            case "harmony":
                measure.MeasureElements.Add(new() { Type = MeasureElementType.Harmony, Element = GetHarmony(element) });
                break;
            default:
                if (GetElement(element) is { } found)
                    measure.MeasureElements.Add(found);
                break;
        }
    }

    private static Harmony GetHarmony(XElement node)
    {
        // A kind without attributes is treated as missing, which leaves Kind null.
        var kind = node.Element("kind") is { HasAttributes: true } kindElement ? kindElement : null;
        var degree = node.Element("degree");
        // The name is the kind's text, even an empty one. Without that attribute it comes from the
        // first degree, so type "add" and value "9" give "add9".
        return new()
        {
            Root = NodeAsString(node.Element("root")?.Element("root-step"), ""), Kind = kind?.Value,
            Name = (string?)kind?.Attribute("text") ?? (degree?.Element("degree-type") is { } type
                ? type.Value + degree.Element("degree-value")?.Value : ""),
            Offset = node.Element("offset") is { } offset ? new(NodeAsInt(offset, 0)) : null,
            Frame = GetFrame([.. node.Descendants()]),
        };
    }
}
