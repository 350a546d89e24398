using System.Text.RegularExpressions;
using System.Xml;
using Orvo.UI;
using Promise = Orvo.Core.Promise;

namespace Orvo.Templating;

/// Builds one tree of objects from one template document.
public sealed partial class Hydrate
{
    private const string TemplateDesignatorType = "_";
    private const string ArrayAttributeKey = "array-";
    private const string PropertyAttributeKey = "property-";
    private const string ComponentAttributeKey = "component-";

    private readonly Dictionary<string, Type?> _require =
        new() { [TemplateDesignatorType] = typeof(TemplateParameterDesignator) };
    private readonly Dictionary<string, SceneObject> _hierarchy = [];
    private readonly Dictionary<string, object> _loaded = [];
    private readonly List<Promise> _asyncLoads = [];
    private readonly Promise _hierarchyComplete = new();
    private readonly XmlElement _document;
    private readonly XmlElement? _root;
    private readonly string? _baseUrl;
    private SceneObject? _rootObject;

    /// Declares the types and begins to fetch the pictures.
    public Hydrate(XmlElement template, string? baseUrl = null)
    {
        (_document, _baseUrl) = (template, baseUrl);
        var (components, content, assets) = (Section("components"), Section("content"), Section("assets"));
        foreach (var declaration in components.ChildNodes.OfType<XmlElement>())
            _require.Add(declaration.GetAttribute("as"), TypeOf(declaration));
        _root = content.FirstChild as XmlElement;
        foreach (var asset in assets.ChildNodes.OfType<XmlElement>().Where(static a => a.HasAttribute("uri")))
            FetchAsset(ShortNameToComponentType(asset.GetAttribute("type")), asset.GetAttribute("uri"));

        XmlElement Section(string name) => template[name] ?? throw new XmlException($"The template has no \"{name}\".");
    }

    /// The tree is inactive until its user activates it; with a parent it is active and laid out.
    public Promise<SceneObject> ToSceneObject(SceneObject? parent = null)
    {
        SceneObject root = new("", active: false);
        _rootObject = root;
        try
        {
            Build("", root, _root ?? throw new XmlException("The template's content does not begin with an element."));
            if (parent is not null)
                root.SetParent(parent);
            root.Require<UIComponentVisibilityTemplateRoot>();
            _hierarchyComplete.Resolve();
        }
        catch (Exception error)
        {
            root.Destroy();
            return Promise<SceneObject>.Rejected(error);
        }

        return Promise.All([.. _asyncLoads]).Then(() =>
        {
            if (parent is null)
                return root;
            root.Active = true;
            Stage.Running.Layout.Now(root);
            return root;
        });
    }

    /// An alias of the document, or else the name of a type. For what templates can't have there is a word in the log.
    private Type? ShortNameToComponentType(string name)
    {
        var type = _require.TryGetValue(name, out var declared) ? declared : TemplateTypes.Find(name);
        if (type is null)
            Log.Warning($"[track] {name} was required by template, but is not available at runtime");
        return type;
    }

    private static Type? TypeOf(XmlElement declaration) => TemplateTypes.Find(XmlConvert.DecodeName(declaration.Name));

    /// "Alias.member", split at its last dot.
    [GeneratedRegex(@"^(.+)\.([^.]*)$")]
    private static partial Regex ClassAndMethodPattern { get; }
}
