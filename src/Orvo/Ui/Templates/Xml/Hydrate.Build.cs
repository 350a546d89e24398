using System.Xml;

namespace Orvo.Templating;

public sealed partial class Hydrate
{
    /// <summary>Fills an object from its element. The prefix is the path of its parent, with a slash at the
    /// end.</summary>
    private void XmlToSceneObject(string prefix, SceneObject target, XmlElement element)
    {
        target.Name = XmlConvert.DecodeName(element.Name) ?? "";
        var path = prefix + target.Name;
        _names.Add(path, target);
        // The rotation comes last, since it also changes the scale.
        foreach (var attribute in element.Attributes.Cast<XmlAttribute>().OrderBy(static a => a.Name == "rotate"))
            ApplyAttribute(path, target, attribute);
        foreach (XmlNode child in element.ChildNodes)
        {
            if (child is XmlElement inner)
                ApplyElement(path, target, inner);
        }

        foreach (XmlNode child in element.ChildNodes)
        {
            if (child is XmlText or XmlCDataSection && child.Value is { } text)
                target.GetOrAdd<TextLabel>().Text = text;
        }
    }

    /// <summary>Applies an attribute: a member of a component if the name has a dot, otherwise a property of the
    /// object.</summary>
    private void ApplyAttribute(string path, SceneObject target, XmlAttribute attribute)
    {
        if (ClassAndMethodPattern.Match(attribute.Name) is { Success: true } match)
        {
            var component = TemplateTypes.GetOrAdd(target, _names.TypeOf(match.Groups[1].Value));
            if (component is not null && match.Groups[2].Length > 0)
                SetComponentProperty(path, component, match.Groups[2].Value, attribute.Value);
            return;
        }

        try
        {
            TemplateLayout.Set(target, attribute.Name, attribute.Value);
        }
        catch (Exception error)
        {
            Log.Warning($"Could not set {path}.{attribute.Name} due to {error.Message}");
        }
    }

    /// <summary>Applies an inner element, whose marker attribute says what it is: the value of a member, a list for a
    /// member, or a component. Without a marker it is a child object.</summary>
    private void ApplyElement(string path, SceneObject target, XmlElement element)
    {
        if (element.HasAttribute(PropertyAttributeKey))
        {
            if (ClassAndMethodPattern.Match(element.GetAttribute(PropertyAttributeKey)) is { Success: true } match
                && TemplateTypes.GetOrAdd(target, _names.TypeOf(match.Groups[1].Value)) is { } component)
            {
                SetComponentProperty(path, component, match.Groups[2].Value, element);
            }
        }
        else if (element.HasAttribute(ArrayAttributeKey))
        {
            var match = ClassAndMethodPattern.Match(element.GetAttribute(ArrayAttributeKey));
            if (!match.Success)
                throw new XmlException($"\"{element.GetAttribute(ArrayAttributeKey)}\" names no member for a list.");
            if (TemplateTypes.GetOrAdd(target, _names.TypeOf(match.Groups[1].Value)) is { } component)
                _hierarchyComplete.Then(() => SetComponentProperty(path, component, match.Groups[2].Value, element));
        }
        else if (element.HasAttribute(ComponentAttributeKey))
        {
            if (TemplateTypes.Create(_names.TypeOf(XmlConvert.DecodeName(element.Name) ?? "")) is not { } component)
                return;
            target.Add(component);
            DecodeObjectComponent(path, component, element);
        }
        else
        {
            SceneObject child = new();
            child.SetParent(target);
            XmlToSceneObject(path + "/", child, element);
        }
    }
}
