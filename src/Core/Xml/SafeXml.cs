using System.Xml;

namespace Orvo.Core;

/// <summary>Reads XML from anywhere. A document type is skipped, entities of its own are an error, and nothing is ever
/// fetched.</summary>
public static class SafeXml
{
    /// <summary>Whoever walks a document calls himself for each level.</summary>
    private const int MaxDepth = 256;

    private static readonly XmlReaderSettings Settings = new()
    {
        DtdProcessing = DtdProcessing.Ignore,
        XmlResolver = null,
    };

    /// <exception cref="XmlException">The text is not well-formed; the message tells where.</exception>
    public static XmlDocument Parse(string xml)
    {
        xml = xml.TrimStart('\uFEFF');
        CheckDepth(xml);
        using XmlReader reader = XmlReader.Create(new StringReader(xml), Settings);
        XmlDocument document = new() { XmlResolver = null };
        document.Load(reader);
        return document;
    }

    private static void CheckDepth(string xml)
    {
        using XmlReader reader = XmlReader.Create(new StringReader(xml), Settings);
        while (reader.Read())
        {
            if (reader.Depth > MaxDepth)
                throw new XmlException($"Elements lie more than {MaxDepth} deep.");
        }
    }
}
