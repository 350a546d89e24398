using System.Collections;
using System.Globalization;
using System.Reflection;
using System.Xml;
using Promise = Orvo.Core.Promise;

namespace Orvo.Templating;

public sealed partial class Hydrate
{
    private const BindingFlags Flags = BindingFlags.Instance | BindingFlags.Public;

    /// <summary>Thrown if a value isn't available yet, such as a picture that is still loading. The member is set again
    /// when the promise has resolved.</summary>
    private sealed class RetryAsynchronously(Promise ready) : Exception
    {
        public Promise Ready => ready;
    }

    /// <summary>Sets a public member. Unknown names are skipped, and invalid values leave the member as it
    /// was.</summary>
    private void SetComponentProperty(string path, object target, string member, object value, bool isDeferred = false)
    {
        try
        {
            SetMember(path, target, member, value);
        }
        catch (RetryAsynchronously retry)
        {
            retry.Ready.WhenSettled(() =>
            {
                if (retry.Ready.Error is { } error)
                    LogFailure(error, " (deferred)");
                else if (target is not Component { Exists: false })
                    SetComponentProperty(path, target, member, value, isDeferred: true);
            });
        }
        catch (Exception error)
        {
            LogFailure(error, isDeferred ? " (deferred)" : "");
        }

        void LogFailure(Exception error, string when)
        {
            var text = value is XmlElement element ? element.OuterXml : value;
            Log.Warning($"Could not set {target.GetType().Name}.{member} from {text} due to {error.Message}{when}");
        }
    }

    private void SetMember(string path, object target, string member, object value)
    {
        var type = target.GetType();
        var found = type.GetProperty(member, Flags) ?? type.GetProperty(Capitalise(member), Flags);
        if (found is { } property)
        {
            if (value is XmlElement binding && property.GetValue(target) is IBindable sceneEvent)
                Bind(path, sceneEvent, binding);
            else if (property.SetMethod is { IsPublic: true })
                property.SetValue(target, Deserialize(property.PropertyType, value, path));
            return;
        }

        if (type.GetField(member, Flags) is { IsInitOnly: false } field)
            field.SetValue(target, Deserialize(field.FieldType, value, path));
    }

    /// <summary>Returns the name with a capital letter, since templates can write "parameterName" for
    /// ParameterName.</summary>
    private static string Capitalise(string member) =>
        member.Length == 0 ? "" : char.ToUpperInvariant(member[0]) + member[1..];

    /// <summary>Adds a listener to a scene event, from an element such as <c>&lt;click property-="Button.Clicked"
    /// target="~" component="End" operation="Dismiss" argument="ok" /&gt;</c>.</summary>
    private void Bind(string path, IBindable sceneEvent, XmlElement binding)
    {
        if (_hierarchyComplete.IsPending)
            throw new RetryAsynchronously(_hierarchyComplete);
        var owner = (SceneObject)_names.Resolve(typeof(SceneObject), binding.GetAttribute("target"), path);
        object? target = owner;
        if (binding.HasAttribute("component"))
        {
            var type = _names.TypeOf(binding.GetAttribute("component"));
            target = owner.Components.FirstOrDefault(component => type?.IsInstanceOfType(component) == true);
        }

        if (target is null)
            throw new KeyNotFoundException($"{owner.Path} has no {binding.GetAttribute("component")}.");
        var operation = binding.GetAttribute("operation");
        if (binding.HasAttribute("argument"))
            sceneEvent.Bind(target, operation, binding.GetAttribute("argument"));
        else
            sceneEvent.Bind(target, operation);
    }

    private void DecodeObjectComponent(string path, object target, XmlElement element)
    {
        (target as IHydrateCallbackReceiver)?.OnBeforeDeserialize();
        foreach (XmlAttribute attribute in element.Attributes)
        {
            if (attribute.Name is not (ArrayAttributeKey or PropertyAttributeKey or ComponentAttributeKey))
                Set(attribute.Name, attribute.Value);
        }

        foreach (var child in element.ChildNodes.OfType<XmlElement>())
        {
            var marker = child.HasAttribute(ArrayAttributeKey) ? ArrayAttributeKey : PropertyAttributeKey;
            Set(child.GetAttribute(marker), child);
        }

        (target as IHydrateCallbackReceiver)?.OnAfterDeserialize();

        void Set(string name, object value)
        {
            if (name[(name.LastIndexOf('.') + 1)..] is { Length: > 0 } member)
                SetComponentProperty(path, target, member, value);
        }
    }

    private object DeserializeElement(Type type, XmlElement element, string path)
    {
        if (element.HasAttribute(ArrayAttributeKey))
            return DeserializeList(type, element, path);
        var instance = Activator.CreateInstance(type) ?? throw new NotSupportedException(type.Name);
        DecodeObjectComponent(path, instance, element);
        return instance;
    }

    private object DeserializeList(Type type, XmlElement element, string path)
    {
        var itemType = type.IsArray ? type.GetElementType()
            : type.IsGenericType && typeof(IEnumerable).IsAssignableFrom(type) ? type.GetGenericArguments()[0] : null;
        if (itemType is null)
            throw new NotSupportedException($"{type.Name} is no list.");
        object?[] items = [.. ReadItems(itemType, element, path).Where(static item => item is not null)];
        var array = Array.CreateInstance(itemType, items.Length);
        items.CopyTo(array, 0);
        return type.IsAssignableFrom(array.GetType())
            ? array
            : Activator.CreateInstance(typeof(List<>).MakeGenericType(itemType), array) ?? array;
    }

    /// <summary>Returns the elements of a list: first those given as text, then those with members, each ordered by
    /// their numbers.</summary>
    private IEnumerable<object?> ReadItems(Type itemType, XmlElement element, string path)
    {
        var texts = element.Attributes.Cast<XmlAttribute>().Where(static a => a.Name[0] == '_');
        foreach (var text in texts.OrderBy(static a => Number(a.Name)))
            yield return Deserialize(itemType, text.Value, path);
        var inner = element.ChildNodes.OfType<XmlElement>().Where(static e => e.HasAttribute(PropertyAttributeKey));
        foreach (var item in inner.OrderBy(static e => Number(e.GetAttribute(PropertyAttributeKey))))
            yield return DeserializeElement(itemType, item, path);

        static int Number(string name) => int.Parse(name.AsSpan(1), NumberStyles.Integer, CultureInfo.InvariantCulture);
    }

    private object? Deserialize(Type type, object value, string path)
    {
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (value is XmlElement element)
            return DeserializeElement(type, element, path);
        var text = (string)value;
        var isSceneReference = type == typeof(SceneObject) || typeof(Component).IsAssignableFrom(type);
        if (isSceneReference || type == typeof(Sprite) || type == typeof(Texture))
            return TemplateAssets.IsUrlString(text) ? GetAsset(type, text) : ResolveReference(type, text, path);
        return TemplateValues.Read(type, text);
    }

    private object GetAsset(Type kind, string text) =>
        _assets.Find(text) ?? throw new RetryAsynchronously(_assets.Load(kind, text));

    private object ResolveReference(Type type, string text, string path)
    {
        if (_hierarchyComplete.IsPending)
            throw new RetryAsynchronously(_hierarchyComplete);
        return _names.Resolve(type, text, path);
    }
}
