/*
 * Reads the bars of a part, with their width, tempo, attributes and elements in document order.
 * GetMeasure passes each child to GetElement, and gives the words of a direction, which GetElement
 * doesn't know, to ReadDirection. The score is shared by the bars of all parts, so a tuning found
 * in one bar ends the reading of texts in later ones.
 */
using System.Globalization;
using System.Xml.Linq;
using MusicXml.Domain;

namespace MusicXml;

public static partial class MusicXmlParser
{
    private const string TuningPrefix = "tuning = ";
    private const string StrumPrefix = "strum = ";

    public static Time GetTime(XElement attributes)
    {
        var time = attributes.Element("time");
        // Attributes without a time element yield 4/4 in normal notation, not null.
        return new()
        {
            Beats = NodeAsInt(time?.Element("beats"), 4), Type = NodeAsInt(time?.Element("beat-type"), 4),
            Symbol = AttributeAsString(time, "symbol", "") switch
            {
                "common" => TimeSymbol.Common,
                "cut" => TimeSymbol.Cut,
                "single-number" => TimeSymbol.SingleNumber,
                _ => TimeSymbol.Normal,
            },
        };
    }

    public static Clef GetClef(XElement attributes)
    {
        var clef = attributes.Element("clef");
        return new() { Line = NodeAsInt(clef?.Element("line"), 0), Sign = NodeAsString(clef?.Element("sign"), "") };
    }

    public static Backup GetBackupElement(XElement node) => new() { Duration = NodeAsInt(node.Element("duration"), 0) };

    public static Forward GetForwardElement(XElement node) =>
        new() { Duration = NodeAsInt(node.Element("duration"), 0) };

    /// <summary>
    /// Accepts digits and a decimal point only, whatever the system's language: "120.5" gives
    /// 120.5, while "-3", an empty text or null gives -1.
    /// </summary>
    internal static decimal GetWidth(string? text) =>
        decimal.TryParse(text, NumberStyles.AllowDecimalPoint, CultureInfo.InvariantCulture, out var width)
            ? width : -1;

    private static Measure GetMeasure(XElement element, Score score)
    {
        Measure measure = new() { Width = GetWidth((string?)element.Attribute("width")) };
        if (element.Element("attributes") is { } attributes)
        {
            measure.Attributes = GetAttributes(attributes);
            var sound = element.Elements("direction").Elements("sound").FirstOrDefault();
            // Takes whole numbers only: "96" sets the tempo, while "96.5" or a missing attribute
            // keeps the default of 100.
            measure.Tempo = ParseNumber((string?)sound?.Attribute("tempo")) ?? measure.Tempo;
        }

        foreach (var child in element.Elements())
        {
            if (GetElement(child) is { } found)
            {
                measure.MeasureElements.Add(found);
            }
            // Texts are only needed until the tuning is known.
            else if (child.Name == "direction" && score.Tuning is null)
            {
                // Looks at the first words element only; without one, the empty text matches
                // neither prefix.
                ReadDirection(NodeAsString(child.Elements("direction-type").Elements("words").FirstOrDefault(), ""),
                    measure, score);
            }
        }

        return measure;
    }

    /// <summary>
    /// Null means that the element has no place in the bar's list, and lets GetMeasure check
    /// whether it is a direction.
    /// </summary>
    internal static MeasureElement? GetElement(XElement node) => node.Name.ToString() switch
    {
        "note" => new() { Type = MeasureElementType.Note, Element = GetNote(node) },
        "backup" => new() { Type = MeasureElementType.Backup, Element = GetBackupElement(node) },
        "forward" => new() { Type = MeasureElementType.Forward, Element = GetForwardElement(node) },
        "harmony" => new() { Type = MeasureElementType.Harmony, Element = GetHarmonyElement(node) },
        _ => null,
    };

    internal static MeasureAttributes GetAttributes(XElement attributes) => new()
    {
        Divisions = NodeAsInt(attributes.Element("divisions"), 0), Time = GetTime(attributes),
        Clef = GetClef(attributes),
        Key = attributes.Element("key") is not { } key ? null
            : new() { Fifths = NodeAsInt(key.Element("fifths"), 0), Mode = NodeAsString(key.Element("mode"), "") },
    };

    /// <summary>Reads the tuning or the strumming pattern from a text above the notes. The tuning is written from the
    /// last string to the first.</summary>
    internal static void ReadDirection(string text, Measure measure, Score score)
    {
        if (text.StartsWith(TuningPrefix, StringComparison.OrdinalIgnoreCase))
        {
            // "tuning = 67 60 64 69" becomes [69, 64, 60, 67], so that index 0 is string 1. Words
            // that aren't whole numbers are dropped. Even an empty array counts as a known tuning,
            // since GetMeasure tests for null.
            score.Tuning =
            [
                .. text[TuningPrefix.Length..].Split(' ', StringSplitOptions.RemoveEmptyEntries)
                    .Select(ParseNumber).OfType<int>().Reverse(),
            ];
        }
        else if (text.StartsWith(StrumPrefix, StringComparison.OrdinalIgnoreCase))
        {
            measure.Strum = text[StrumPrefix.Length..];
        }
    }

    /// <summary>
    /// Returns null where NodeAsInt would throw, so that a stray word in a text doesn't stop the
    /// whole score from loading.
    /// </summary>
    private static int? ParseNumber(string? word) =>
        int.TryParse(word, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number : null;
}
