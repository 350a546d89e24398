using System.Xml;

namespace Orvo.Core;

/// <summary>Parses XML from untrusted sources. Document types are skipped, custom entities are an error, and nothing is
/// ever downloaded.</summary>
public static class SafeXml
{
    /// <summary>The maximum depth, since code that walks a document is recursive.</summary>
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
