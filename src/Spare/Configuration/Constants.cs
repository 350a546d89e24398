using System.Globalization;
using Orvo.Core.Extensions.Promise;

namespace Orvo.Config;

/// <summary>Provides the values of a packaged JSON file by name.</summary>
public static class Constants
{
    /// <summary>The folder in the resources, whose files are used on all platforms.</summary>
    private const string Folder = "Config/Android/";

    /// <summary>Loads the file with this name, which has to be done before the first call of <see cref="Get"/>. If the
    /// file is missing, there are no values.</summary>
    public static Promise Begin(string source)
    {
        var resources = Stage.Running.Resources;
        var state = Stage.GetState<State>();
        return Task.Run(() =>
        {
            state.Json = resources.FindText(Folder + source) is { } text ? JsonNode.Parse(text) : JsonNode.Object();
        }).PromiseOnMainThread();
    }

    public static T Get<T>(string key)
    {
        var json = Stage.GetState<State>().Json;
        Contract.Precondition(json.Has(key), $"The JSON doesn't contain key '{key}'");
        return Convert<T>(Value<T>(json[key]));
    }

    /// <summary>Returns the node's value in this type, which has to be a text, a number or a bool.</summary>
    public static object Value<T>(JsonNode node)
    {
        if (typeof(T) == typeof(string))
            return node.AsText;
        if (typeof(T) == typeof(float))
            return node.AsFloat;
        if (typeof(T) == typeof(int))
            return node.AsInt;
        if (typeof(T) == typeof(double))
            return node.AsDouble;
        if (typeof(T) == typeof(bool))
            return node.AsBool;
        throw new NotSupportedException("Unsupported type " + typeof(T));
    }

    public static T Convert<T>(object value) =>
        (T)System.Convert.ChangeType(value, typeof(T), CultureInfo.InvariantCulture);

    private sealed class State
    {
        public JsonNode Json { get; set; } = JsonNode.Object();
    }
}
