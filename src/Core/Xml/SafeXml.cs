using System.Xml;

namespace Orvo.Core;

/// Reads XML from anywhere. A document type is skipped, entities of its own are an error, and nothing is ever fetched.
public static class SafeXml
{
    private static readonly XmlReaderSettings Settings = new()
    {
        DtdProcessing = DtdProcessing.Ignore,
        XmlResolver = null,
    };

    /// <exception cref="XmlException">The text is not well-formed; the message tells where.</exception>
    public static XmlDocument Parse(string xml)
    {
        using XmlReader reader = XmlReader.Create(new StringReader(xml.TrimStart('\uFEFF')), Settings);
        XmlDocument document = new() { XmlResolver = null };
        document.Load(reader);
        return document;
    }
}
