using System.Globalization;
using Orvo.Core.Extensions.Promise;

namespace Orvo.Config;

using Promise = Orvo.Core.Promise;

/// <summary>Values of a packaged JSON file, by name.</summary>
public static class Constants
{
    private const string Folder = "Config/Android/";

    /// <summary>Without the file there are no values.</summary>
    public static Promise Begin(string source)
    {
        var (resources, known) = (Stage.Running.Resources, Stage.GetState<State>());
        return Task.Run(() =>
        {
            known.Json = resources.FindText(Folder + source) is { } text ? JsonNode.Parse(text) : JsonNode.Object();
        }).PromiseOnMainThread();
    }

    public static T Get<T>(string key)
    {
        var json = Stage.GetState<State>().Json;
        Contract.Precondition(json.Has(key), $"The JSON doesn't contain key '{key}'");
        return Convert<T>(Value<T>(json[key]));
    }

    public static object Value<T>(JsonNode node) =>
        typeof(T) == typeof(string) ? node.AsText
        : typeof(T) == typeof(float) ? node.AsFloat
        : typeof(T) == typeof(int) ? node.AsInt
        : typeof(T) == typeof(double) ? node.AsDouble
        : typeof(T) == typeof(bool) ? node.AsBool
        : throw new NotSupportedException("Unsupported type " + typeof(T));

    public static T Convert<T>(object value) =>
        (T)System.Convert.ChangeType(value, typeof(T), CultureInfo.InvariantCulture);

    private sealed class State
    {
        public JsonNode Json { get; set; } = JsonNode.Object();
    }
}
