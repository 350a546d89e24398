using System.Text.RegularExpressions;
using System.Xml;

namespace Orvo.Templating;

/// <summary>Resolves the names in a template: types by their alias, objects by their path.</summary>
internal sealed partial class TemplateNames
{
    // Templates can use "_" without declaring it.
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

    /// <summary>Adds an object. Of two with the same path the first one counts.</summary>
    public void Add(string path, SceneObject named) => _objects.TryAdd(path, named);

    /// <summary>Returns the type for an alias or a type name. Logs names that templates can't use.</summary>
    public Type? TypeOf(string name)
    {
        var type = _aliases.TryGetValue(name, out var declared) ? declared : TemplateTypes.Find(name);
        if (type is null)
            Log.Warning($"[track] {name} was required by template, but is not available at runtime");
        return type;
    }

    /// <summary>Finds an object or a component: by "Panel/Title" from the root, by "~/Icon" from the current object,
    /// with "[Alias]" before it for a component.</summary>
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

    /// <summary>Finds a type by its name. The module doesn't matter, since names are unique.</summary>
    private static Type? Find(string name, string assembly)
    {
        var type = TemplateTypes.Find(name);
        if (type?.Assembly.FullName?.StartsWith(assembly + ',', StringComparison.Ordinal) == false)
        {
            Log.Warning(
                $"[track] Template type {name}, {assembly} has invalid assembly specification. "
                + $"Using {type.AssemblyQualifiedName} instead");
        }

        return type;
    }

    [GeneratedRegex(@"\[([^\]]+)\](.*)")]
    private static partial Regex AliasPattern { get; }
}
