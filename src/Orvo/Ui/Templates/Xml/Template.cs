using System.Text.RegularExpressions;
using System.Xml;
using Orvo.Core.Extensions;

namespace Orvo.Templating;

/// <summary>Writes parameters into XML templates, and builds scene objects from them.</summary>
public static partial class Template
{
    /// <summary>The prefix of parameter names that are XPath expressions.</summary>
    public const string XPathPrefix = "x:";

    /// <summary>Builds the objects of a template.</summary>
    /// <param name="text">The XML text.</param>
    /// <param name="baseUrl">The beginning of the pictures' URLs, if these are relative.</param>
    /// <param name="parameters">The values by the names that the template declares, or by XPath expressions.</param>
    /// <param name="parent">The parent of the new objects. Without one they stay inactive.</param>
    public static Promise<SceneObject> HydrateFrom(
        string text, string? baseUrl = null, ILookup<string, string>? parameters = null, SceneObject? parent = null)
    {
        try
        {
            var document = SafeXml.Parse(text);
            var root = document.DocumentElement ?? throw new XmlException("The template is empty.");
            foreach (var (path, value) in ValuesByPath(root, parameters))
                SetNodes(document, path, value);
            return new Hydrate(root, baseUrl).ToSceneObject(parent).Then(created =>
            {
                created.GetOrAdd<TemplateIdHash>().IdHash = document.OuterXml.HashMD5();
                return created;
            });
        }
        catch (Exception error)
        {
            return Promise<SceneObject>.Rejected(error);
        }
    }

    /// <summary>Returns the nodes of an XPath expression. If there are none, creates the last one, and the elements on
    /// the path to it. Only the last one, the leaf, can be an attribute or a text.</summary>
    public static IEnumerable<XmlNode> SelectOrCreate(XmlNode context, string expression, bool leaf)
    {
        if (expression.Contains('|'))
            return [.. expression.Split('|').SelectMany(piece => SelectOrCreate(context, piece, leaf))];
        XmlNode[] found = [.. context.SelectNodes(expression)?.Cast<XmlNode>() ?? []];
        if (found.Length > 0 || LastStep.Match(expression) is not { Success: true } match)
            return found;
        var step = match.Groups[2].Value;
        XmlElement[] parents = [.. SelectOrCreate(context, match.Groups[1].Value, leaf: false).OfType<XmlElement>()];
        if (!leaf && (step[0] == '@' || step == "text()"))
            return [];
        return [.. parents.Select(parent => Append(parent, step))];
    }

    private static XmlNode Append(XmlElement parent, string step)
    {
        var document = parent.OwnerDocument;
        if (step[0] == '@')
        {
            var attribute = document.CreateAttribute(step[1..]);
            parent.Attributes.Append(attribute);
            return attribute;
        }

        XmlNode created = step == "text()" ? document.CreateTextNode("") : document.CreateElement(step);
        parent.AppendChild(created);
        return created;
    }

    /// <summary>Returns the path and the value of each parameter. Parameters that the template doesn't declare are
    /// ignored.</summary>
    private static List<(string Path, string Value)> ValuesByPath(XmlElement root, ILookup<string, string>? parameters)
    {
        Dictionary<string, string> valuesByPath = [];
        List<string> order = [];
        foreach (var parameter in parameters ?? Enumerable.Empty<IGrouping<string, string>>())
        {
            if (parameter.Key.StartsWith(XPathPrefix, StringComparison.Ordinal))
                Add(parameter.Key[XPathPrefix.Length..], parameter.First());
        }

        foreach (XmlAttribute declared in root.Attributes)
        {
            if (parameters?.Contains(declared.Name) == true)
                Add(declared.Value, parameters[declared.Name].First());
        }

        return [.. order.Select(path => (path, valuesByPath[path]))];

        void Add(string path, string value)
        {
            valuesByPath.Add(path, value);
            order.Add(path);
        }
    }

    private static void SetNodes(XmlDocument document, string path, string value)
    {
        if (value.Length == 0)
            return;
        try
        {
            foreach (var node in SelectOrCreate(document, path, leaf: true))
                node.Value = value;
        }
        catch (Exception error)
        {
            Log.Warning($"Unable to set [{path}, {value}] due to {error.Message}");
        }
    }

    [GeneratedRegex(@"(.*)/(text\(\)|@?[_:a-zA-Z][-_.:a-zA-Z0-9]*)$")]
    private static partial Regex LastStep { get; }
}
