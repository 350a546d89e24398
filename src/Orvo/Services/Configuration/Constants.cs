/*
 * Loads a JSON file from the app's resources into one static node, from which Get reads typed
 * values. The promise of Begin must resolve before the first Get, because until then the node is
 * an empty object and has no keys.
 */
using System.Globalization;
using Orvo.Core.Extensions.Promise;

namespace Orvo.Config;

using Promise = Orvo.Core.Promise;

/// Values of a packaged JSON file, by name.
public static class Constants
{
    private const string Folder = "Config/Android/";

    private static JsonNode _json = JsonNode.Object();

    /// Without the file there are no values.
    public static Promise Begin(string source)
    {
        var resources = Stage.Running.Resources;
        return Task.Run(() =>
        {
            // The node is replaced only after parsing, so a parsing error leaves the earlier
            // values in place.
            _json = resources.FindText(Folder + source) is { } text ? JsonNode.Parse(text) : JsonNode.Object();
        }).PromiseOnMainThread();
    }

    public static T Get<T>(string key)
    {
        Contract.Precondition(_json.Has(key), $"The JSON doesn't contain key '{key}'");
        return Convert<T>(Value<T>(_json[key]));
    }

    /// <summary>
    /// T selects how the node is read. Other types, such as long, throw.
    /// </summary>
    public static object Value<T>(JsonNode node) =>
        typeof(T) == typeof(string) ? node.AsText
        : typeof(T) == typeof(float) ? node.AsFloat
        : typeof(T) == typeof(int) ? node.AsInt
        : typeof(T) == typeof(double) ? node.AsDouble
        : typeof(T) == typeof(bool) ? node.AsBool
        : throw new NotSupportedException("Unsupported type " + typeof(T));

    public static T Convert<T>(object value) =>
        (T)System.Convert.ChangeType(value, typeof(T), CultureInfo.InvariantCulture);
}
