using System.Globalization;
using System.Xml;

namespace Orvo.Templating;

/// One object after the other, each from its element.
public sealed partial class Hydrate
{
    private void Build(string prefix, SceneObject target, XmlElement element)
    {
        target.Name = XmlConvert.DecodeName(element.Name) ?? "";
        var path = prefix + target.Name;
        _hierarchy.TryAdd(path, target);
        foreach (XmlAttribute attribute in element.Attributes)
            Read(path, target, attribute);
        foreach (XmlNode child in element.ChildNodes)
            if (child is XmlElement inner)
                Read(path, target, inner);
        foreach (XmlNode child in element.ChildNodes)
            if (child is XmlText { Value: { } text })
                target.Require<TextLabel>().Text = text;
    }

    private void Read(string path, SceneObject target, XmlAttribute attribute)
    {
        if (ClassAndMethodPattern.Match(attribute.Name) is { Success: true } match)
        {
            var component = EnsureComponent(target, ShortNameToComponentType(match.Groups[1].Value));
            if (component is not null && match.Groups[2].Length > 0)
                SetComponentProperty(path, component, match.Groups[2].Value, attribute.Value);
            return;
        }

        try
        {
            SetLayout(target, attribute.Name, attribute.Value);
        }
        catch (Exception error)
        {
            Log.Warning($"Could not set {path}.{attribute.Name} due to {error.Message}");
        }
    }

    private void Read(string path, SceneObject target, XmlElement element)
    {
        if (element.HasAttribute(PropertyAttributeKey))
        {
            if (ClassAndMethodPattern.Match(element.GetAttribute(PropertyAttributeKey)) is { Success: true } match
                && EnsureComponent(target, ShortNameToComponentType(match.Groups[1].Value)) is { } component)
                SetComponentProperty(path, component, match.Groups[2].Value, element);
        }
        else if (element.HasAttribute(ArrayAttributeKey))
        {
            var match = ClassAndMethodPattern.Match(element.GetAttribute(ArrayAttributeKey));
            if (!match.Success)
                throw new XmlException($"\"{element.GetAttribute(ArrayAttributeKey)}\" names no member for a list.");
            if (EnsureComponent(target, ShortNameToComponentType(match.Groups[1].Value)) is { } component)
                _hierarchyComplete.Then(() => SetComponentProperty(path, component, match.Groups[2].Value, element));
        }
        else if (element.HasAttribute(ComponentAttributeKey))
        {
            if (Make(ShortNameToComponentType(XmlConvert.DecodeName(element.Name) ?? "")) is not { } component)
                return;
            target.Add(component);
            DecodeObjectComponent(path, component, element);
        }
        else
        {
            SceneObject child = new();
            child.SetParent(target);
            Build(path + "/", child, element);
        }
    }

    private static void SetLayout(SceneObject target, string name, string value)
    {
        switch (name)
        {
            case "anchor":
                var words = Words(value);
                var (across, up) = (Anchor(words[0]), Anchor(words[1]));
                var rect = RectOf(target);
                (rect.AnchorMin, rect.AnchorMax) = (new(across.X, up.X), new(across.Y, up.Y));
                break;
            case "pos":
                RectOf(target).Position = Pair(value);
                break;
            case "sizeDelta":
                RectOf(target).SizeDelta = Pair(value);
                break;
            case "pivot":
                RectOf(target).Pivot = Pair(value);
                break;
            case "scale":
                RectOf(target).Scale = Pair(value);
                break;
            case "rotate":
                // Everything lies in one plane: turned about an axis in it, a thing gets narrower, or shows its back.
                var angles = Pair(value) * (MathF.PI / 180);
                RectOf(target).Scale *= new Vector2(MathF.Cos(angles.Y), MathF.Cos(angles.X));
                break;
            case "tag":
                target.Tag = value;
                break;
            case "active":
                target.Active = value != "False";
                break;
            default:
                Log.Warning("Unknown template property " + name);
                break;
        }
    }

    /// A point in the middle of the parent, until the document says more.
    private static RectNode RectOf(SceneObject target) => target.Require<RectNode>();

    private static Vector2 Pair(string value)
    {
        var tokens = Words(value);
        return new(ParseFloat(tokens[0]), ParseFloat(tokens[1]));
    }

    /// From where to where, as parts of the parent.
    private static Vector2 Anchor(string word) => word switch
    {
        "left" or "bottom" => Vector2.Zero,
        "right" or "top" => Vector2.One,
        "middle" => new(0.5f),
        "stretch" => new(0, 1),
        _ when word.Split(';') is [var from, var to] => new(ParseFloat(from), ParseFloat(to)),
        _ => throw new FormatException(word),
    };

    private static float ParseFloat(string text) => float.Parse(text, NumberStyles.Float, CultureInfo.InvariantCulture);

    private static Component? EnsureComponent(SceneObject target, Type? type)
    {
        if (type is null)
            return null;
        if (type == typeof(RectNode))
            return target.Rect;
        var component = target.Components.FirstOrDefault(type.IsInstanceOfType);
        if (component is null && (component = Make(type)) is not null)
            target.Add(component);
        return component;
    }

    private static Component? Make(Type? type) =>
        type is not null && type.IsSubclassOf(typeof(Component)) ? (Component?)Activator.CreateInstance(type) : null;
}
