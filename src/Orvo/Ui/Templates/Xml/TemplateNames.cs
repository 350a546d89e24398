using System.Text.RegularExpressions;
using System.Xml;

namespace Orvo.Templating;

/// <summary>What the names in a template stand for: types by their alias, objects by their place in the tree.</summary>
internal sealed partial class TemplateNames
{
    private readonly Dictionary<string, Type?> _aliases = new() { ["_"] = typeof(TemplateParameterDesignator) };
    private readonly Dictionary<string, SceneObject> _objects = [];

    public TemplateNames(XmlElement components)
    {
        foreach (var declaration in components.ChildNodes.OfType<XmlElement>())
        {
            _aliases.Add(
                declaration.GetAttribute("as"),
                Find(XmlConvert.DecodeName(declaration.Name), declaration.GetAttribute("assembly")));
        }
    }

    public SceneObject Root { get; } = new("", active: false);

    /// <summary>Of two with the same place the first one counts.</summary>
    public void Add(string path, SceneObject named) => _objects.TryAdd(path, named);

    /// <summary>An alias of the document, or else the name of a type. For what templates can't have there is a word in
    /// the log.</summary>
    public Type? TypeOf(string name)
    {
        var type = _aliases.TryGetValue(name, out var declared) ? declared : TemplateTypes.Find(name);
        if (type is null)
            Log.Warning($"[track] {name} was required by template, but is not available at runtime");
        return type;
    }

    /// <summary>"Panel/Title" from the root on, "~/Icon" from the present object on, either with "[Alias]" before
    /// it.</summary>
    public object Resolve(Type type, string text, string path)
    {
        if (AliasPattern.Match(text) is { Success: true } match)
        {
            var alias = match.Groups[1].Value;
            type = TypeOf(alias) ?? throw new KeyNotFoundException(alias);
            text = match.Groups[2].Value;
        }

        var root = Root.Name;
        var full = text.StartsWith('~') ? path + text[1..] : text.Length == 0 ? root : $"{root}/{text}";
        if (!_objects.TryGetValue(full, out var found))
            throw new KeyNotFoundException($"Could not resolve reference '{full}' in template.");
        if (type == typeof(SceneObject))
            return found;
        return found.Components.FirstOrDefault(type.IsInstanceOfType)
            ?? throw new KeyNotFoundException($"'{full}' has no {type.Name}.");
    }

    /// <summary>There is only one type of a name, so it stands wherever it lives.</summary>
    private static Type? Find(string name, string module)
    {
        var type = TemplateTypes.Find(name);
        if (type?.Assembly.FullName?.StartsWith(module + ',', StringComparison.Ordinal) == false)
        {
            Log.Warning(
                $"[track] Template type {name}, {module} has invalid assembly specification. "
                + $"Using {type.AssemblyQualifiedName} instead");
        }

        return type;
    }

    [GeneratedRegex(@"\[([^\]]+)\](.*)")]
    private static partial Regex AliasPattern { get; }
}
