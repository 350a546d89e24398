using System.Globalization;
using System.Xml.Linq;
using MusicXml.Domain;

namespace MusicXml;

public static partial class MusicXmlParser
{
    private const string TuningWords = "tuning = ";
    private const string StrumWords = "strum = ";

    public static Time GetTime(XElement attributes)
    {
        var time = attributes.Element("time");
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

    private static Measure GetMeasure(XElement element, Score score)
    {
        Measure measure = new();
        if (decimal.TryParse((string?)element.Attribute("width"), NumberStyles.AllowDecimalPoint,
            CultureInfo.InvariantCulture, out var width))
            measure.Width = width;
        if (element.Element("attributes") is { } attributes)
        {
            measure.Attributes = GetAttributes(attributes);
            var sound = element.Elements("direction").Elements("sound").FirstOrDefault();
            measure.Tempo = ReadNumber((string?)sound?.Attribute("tempo")) ?? measure.Tempo;
        }

        foreach (var child in element.Elements())
        {
            if (child.Name == "direction")
                ReadWords(NodeAsString(child.Elements("direction-type").Elements("words").FirstOrDefault(), ""),
                    measure, score);
            else if (GetElement(child) is { } found)
                measure.MeasureElements.Add(found);
        }

        return measure;
    }

    private static MeasureElement? GetElement(XElement node) => node.Name.ToString() switch
    {
        "note" => new(MeasureElementType.Note, GetNote(node)),
        "backup" => new(MeasureElementType.Backup, GetBackupElement(node)),
        "forward" => new(MeasureElementType.Forward, GetForwardElement(node)),
        "harmony" => new(MeasureElementType.Harmony, GetHarmonyElement(node)),
        _ => null,
    };

    private static MeasureAttributes GetAttributes(XElement attributes) => new()
    {
        Divisions = NodeAsInt(attributes.Element("divisions"), 0), Time = GetTime(attributes),
        Clef = GetClef(attributes),
        Key = attributes.Element("key") is not { } key ? null
            : new() { Fifths = NodeAsInt(key.Element("fifths"), 0), Mode = NodeAsString(key.Element("mode"), "") },
    };

    /// Words count until the tuning is known. It is written from the last string to the first.
    private static void ReadWords(string words, Measure measure, Score score)
    {
        if (score.Tuning is not null)
            return;
        if (words.StartsWith(TuningWords, StringComparison.OrdinalIgnoreCase))
            score.Tuning =
            [
                .. words[TuningWords.Length..].Split(' ', StringSplitOptions.RemoveEmptyEntries)
                    .Select(ReadNumber).OfType<int>().Reverse(),
            ];
        else if (words.StartsWith(StrumWords, StringComparison.OrdinalIgnoreCase))
            measure.Strum = words[StrumWords.Length..];
    }

    private static int? ReadNumber(string? word) =>
        int.TryParse(word, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number : null;
}
