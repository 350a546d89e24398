using System.Text.RegularExpressions;
using System.Xml;
using Orvo.UI;
using Promise = Orvo.Core.Promise;

namespace Orvo.Templating;

/// <summary>Builds a tree of scene objects from an XML template. Templates can come from outside the app, so they can
/// only set public members.</summary>
public sealed partial class Hydrate
{
    private const string ArrayAttributeKey = "array-";
    private const string PropertyAttributeKey = "property-";
    private const string ComponentAttributeKey = "component-";

    private readonly TemplateNames _names;
    private readonly Promise _hierarchyComplete = new();
    private readonly TemplateAssets _assets;
    private readonly XmlElement? _root;

    /// <summary>Reads which types and pictures the template declares, and starts to load the pictures.</summary>
    /// <param name="template">The root of the template.</param>
    /// <param name="baseUrl">The beginning of the pictures' URLs, if these are relative.</param>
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
    public static Promise<Sprite> FetchAsset(string url) =>
        TemplateAssets.GetOrRequest(typeof(Sprite), url).Then(static instance => (Sprite)instance);

    /// <summary>Builds the tree, and resolves when all pictures are loaded. If there is a parent, the tree is then
    /// activated and laid out in it; otherwise it stays inactive.</summary>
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

        return Promise.All([.. _assets.Requests]).Then(() =>
        {
            if (parent is null)
                return root;
            root.Active = true;
            Stage.Running.Layout.ForceUpdate(root);
            return root;
        });
    }

    /// <summary>Matches a name such as "Alias.member", and splits it at its last dot.</summary>
    [GeneratedRegex(@"^(.+)\.([^.]*)$")]
    private static partial Regex ClassAndMethodPattern { get; }
}
