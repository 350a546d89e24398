using System.Text.RegularExpressions;
using System.Xml;
using Orvo.UI;
using Promise = Orvo.Core.Promise;

namespace Orvo.Templating;

/// <summary>Builds a tree of objects from a template document. Only public members can be set, since documents may come
/// from outside.</summary>
public sealed partial class Hydrate
{
    private const string ArrayAttributeKey = "array-";
    private const string PropertyAttributeKey = "property-";
    private const string ComponentAttributeKey = "component-";

    private readonly TemplateNames _names;
    private readonly Promise _hierarchyComplete = new();
    private readonly TemplateAssets _assets;
    private readonly XmlElement? _root;

    /// <summary>Declares the types, and starts to load the pictures.</summary>
    public Hydrate(XmlElement template, string? baseUrl = null)
    {
        var components = Section("components");
        var content = Section("content");
        var assets = Section("assets");
        _assets = new(assets, baseUrl);
        _names = new(components);
        _root = content.FirstChild as XmlElement;
        foreach (var asset in assets.ChildNodes.OfType<XmlElement>().Where(static a => a.HasAttribute("uri")))
            _assets.Load(_names.TypeOf(asset.GetAttribute("type")), asset.GetAttribute("uri"));

        XmlElement Section(string name) => template[name] ?? throw new XmlException($"The template has no \"{name}\".");
    }

    /// <summary>Loads a picture from the cache that all templates share.</summary>
    public static Promise<Sprite> FetchAsset(string address) =>
        TemplateAssets.FromCache(typeof(Sprite), address).Then(static instance => (Sprite)instance);

    /// <summary>Builds the tree. It is inactive, unless there is a parent, in which it is active and laid
    /// out.</summary>
    public Promise<SceneObject> ToSceneObject(SceneObject? parent = null)
    {
        var root = _names.Root;
        try
        {
            XmlToSceneObject(
                "", root, _root ?? throw new XmlException("The template's content does not begin with an element."));
            if (parent is not null)
                root.SetParent(parent);
            root.GetOrAdd<UIComponentVisibilityTemplateRoot>();
            _hierarchyComplete.Resolve();
        }
        catch (Exception error)
        {
            root.Destroy();
            return Promise<SceneObject>.Rejected(error);
        }

        return Promise.All([.. _assets.Loads]).Then(() =>
        {
            if (parent is null)
                return root;
            root.Active = true;
            Stage.Running.Layout.ForceUpdate(root);
            return root;
        });
    }

    /// <summary>"Alias.member", split at its last dot.</summary>
    [GeneratedRegex(@"^(.+)\.([^.]*)$")]
    private static partial Regex ClassAndMethodPattern { get; }
}
