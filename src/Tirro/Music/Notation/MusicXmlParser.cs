/*
 * Loads MusicXML text into a Score. GetScoreFromXml reads the title and identification, then takes
 * each score-part of the part list, finds the part with the same id, and has GetMeasure read its
 * bars. The Score is created before its parts, because GetMeasure stores the tuning in it along
 * the way. The NodeAs helpers, on which the readers of bars and notes rely too, return a default
 * only for a missing element.
 */
using System.Globalization;
using System.Xml;
using System.Xml.Linq;
using MusicXml.Domain;

namespace MusicXml;

/// <summary>Parses partwise MusicXML scores. Invalid numbers are an error, missing ones aren't.</summary>
public static partial class MusicXmlParser
{
    /// <summary>Parses the score in a file.</summary>
    public static Score GetScore(string filename) => GetScoreFromXml(GetFileContents(filename));

    public static string GetFileContents(string filename) => File.ReadAllText(filename);

    public static Score GetScoreFromXml(string xml)
    {
        var document = GetXmlDocument(xml);
        // Null if the document has another root element; the result is then a score without title
        // or parts, not an error.
        var root = document.Element("score-partwise");
        Score score = new()
        {
            MovementTitle = NodeAsString(root?.Element("movement-title"), ""),
            Identification = GetIdentification(document),
        };
        var partElements = root?.Elements("part-list").Elements("score-part").ToArray() ?? [];
        foreach (var part in partElements)
        {
            var id = GetRequiredAttribute(part, "id");
            // A score-part without a matching part isn't an error; it gets an empty list of bars.
            var measures = document.Descendants("part").Where(p => (string?)p.Attribute("id") == id)
                .Elements("measure");
            // The spread reads all bars at once and in order, so the tuning is set before the
            // score is returned, and bars of earlier parts come first.
            score.Parts.Add(new()
            {
                Id = id, Name = NodeAsString(part.Element("part-name"), ""),
                // Each part has the instruments of all parts.
                Instruments = GetInstruments(partElements),
                Measures = [.. measures.Select(measure => GetMeasure(measure, score))],
            });
        }

        return score;
    }

    /// <summary>
    /// Throws an XmlException if the text isn't well-formed. The document is loaded completely
    /// before the reader is closed.
    /// </summary>
    public static XDocument GetXmlDocument(string xml)
    {
        using var reader = CreateReader(xml);
        return XDocument.Load(reader);
    }

    /// <summary>
    /// Null without an identification element. The composer is the first creator whose type is
    /// exactly "composer"; other creators are passed over.
    /// </summary>
    public static Identification? GetIdentification(XDocument document) =>
        document.Element("score-partwise")?.Element("identification") is not { } identification ? null : new()
        {
            Composer = NodeAsString(identification.Elements("creator").FirstOrDefault(IsComposer), ""),
            Rights = NodeAsString(identification.Element("rights"), ""), Encoding = GetEncoding(identification),
        };

    /// <summary>
    /// Without an encoding element returns an empty Encoding, not null. A date that is present but
    /// can't be read throws.
    /// </summary>
    public static Encoding GetEncoding(XElement identification) =>
        identification.Element("encoding") is not { } encoding ? new() : new()
        {
            Software = GetInnerTextOfChildTag(encoding, "software"),
            Description = GetInnerTextOfChildTag(encoding, "encoding-description"),
            EncodingDate = encoding.Element("encoding-date") is { } date
            ? DateTime.Parse(date.Value, CultureInfo.CurrentCulture) : default,
        };

    public static string NodeAsString(XElement? node, string defaultValue) => node?.Value ?? defaultValue;

    /// <summary>
    /// Allows a sign and surrounding spaces, so " -1 " gives -1. An empty element or "7.5" throws a
    /// FormatException, and a number too large for an int an OverflowException.
    /// </summary>
    public static int NodeAsInt(XElement? node, int defaultValue) =>
        node is null ? defaultValue : int.Parse(node.Value, NumberStyles.Integer, CultureInfo.InvariantCulture);

    public static string AttributeAsString(XElement? node, string attribute, string defaultValue) =>
        (string?)node?.Attribute(attribute) ?? defaultValue;

    /// <summary>
    /// Adds a line break after each text, even a single one, and returns an empty string if there
    /// is no such child.
    /// </summary>
    public static string GetInnerTextOfChildTag(XElement node, string tag) =>
        string.Concat(node.Elements(tag).Select(static child => child.Value + Environment.NewLine));

    /// <summary>Opens a MusicXML text, without loading any file to which it refers.</summary>
    internal static XmlReader CreateReader(string xml) =>
        XmlReader.Create(new StringReader(xml), new() { DtdProcessing = DtdProcessing.Ignore, XmlResolver = null });

    internal static List<Instrument> GetInstruments(params XElement[] parts)
    {
        List<Instrument> instruments = [];
        // Holds the same objects as the list, so settings made through it show up in the list. If
        // an id occurs twice, both instruments stay in the list, but the last one gets the
        // settings.
        Dictionary<string, Instrument> byId = [];
        foreach (var element in parts.Elements("score-instrument"))
        {
            var name = element.Element("instrument-name") ?? throw new FormatException("An instrument has no name.");
            instruments.Add(new() { Id = GetRequiredAttribute(element, "id"), Name = name.Value });
            byId[instruments[^1].Id] = instruments[^1];
        }

        // Runs after all instruments are known, since the settings refer to them by id. An id
        // without an instrument throws a KeyNotFoundException.
        foreach (var midi in parts.Elements("midi-instrument"))
        {
            var instrument = byId[GetRequiredAttribute(midi, "id")];
            // The present value serves as the default, so a missing setting changes nothing; the
            // volume, for example, stays at 0.8.
            instrument.Channel = NodeAsInt(midi.Element("midi-channel"), instrument.Channel);
            instrument.Program = NodeAsInt(midi.Element("midi-program"), instrument.Program);
            instrument.Key = NodeAsInt(midi.Element("midi-unpitched"), instrument.Key);
            instrument.Volume = NodeAsFloat(midi.Element("midi-volume"), instrument.Volume);
            instrument.Pan = NodeAsFloat(midi.Element("midi-pan"), instrument.Pan);
        }

        return instruments;
    }

    private static bool IsComposer(XElement creator) => (string?)creator.Attribute("type") == "composer";

    /// <summary>
    /// The invariant culture makes "0.5" mean one half, even where the system writes decimals with
    /// a comma.
    /// </summary>
    private static float NodeAsFloat(XElement? node, float defaultValue) =>
        node is null ? defaultValue : float.Parse(node.Value, NumberStyles.Float, CultureInfo.InvariantCulture);

    /// <summary>
    /// Only a missing attribute throws; an empty one is returned as it is.
    /// </summary>
    internal static string GetRequiredAttribute(XElement element, string attribute) =>
        (string?)element.Attribute(attribute) ?? throw new FormatException($"A {element.Name} has no {attribute}.");
}
