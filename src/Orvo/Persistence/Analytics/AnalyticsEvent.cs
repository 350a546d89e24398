using System.Reflection;
using Orvo.Core.Extensions;

namespace Orvo.Remoting.Analytics;

/// <summary>Converts typed events to names and parameters, and sends them.</summary>
public static class AnalyticsEvent
{
    // The limits of the analytics services.
    private const int MaxTextLength = 100;
    private const int MaxParameters = 25;

    /// <summary>Reports events directly, without the analytics services, which may not be ready yet or may have failed.
    /// Set when the app starts; null until then.</summary>
    public static Action<string, Dictionary<string, object?>>? DirectLogging
    {
        get => Stage.GetStateOrNull<State>()?.DirectLogging;
        set => Stage.GetState<State>().DirectLogging = value;
    }

    public static void Send(IAnalytics analytics, ITypedEvent eventData)
    {
        try
        {
            var type = eventData.GetType();
            var parameters = SerializeToDictionary(eventData);
            if (parameters.Count > MaxParameters)
                Log.Error($"{type.FullName} has too many fields (> 25). Some fields may be dropped.");
            var name = GetEventName(type) + string.Concat(
                from field in FieldsOf(type, BindingFlags.Instance | BindingFlags.Static)
                from part in field.GetCustomAttributes<AppendToEventNameAttribute>()
                let value = CanonicalizeEventParameter(field.FieldType, field.GetValue(eventData))
                select string.Format(part.FormatString, value));
            analytics.Track(name, parameters);
            foreach (var copy in type.GetCustomAttributes<CarbonCopyAttribute>(inherit: true))
                analytics.Track(copy.CopyAs, parameters);
        }
        catch (Exception error)
        {
            Log.Error(error + " while sending analytics event");
        }
    }

    public static void LogEventDirectly(ITypedEvent eventData) =>
        LogEventDirectly(GetEventName(eventData.GetType()), SerializeToDictionary(eventData));

    public static void LogEventDirectly(string name, Dictionary<string, object?> parameters) =>
        DirectLogging?.Invoke(name, PrivacyFilter.Redact(parameters));

    public static string GetEventName(Type eventType) =>
        eventType.GetCustomAttribute<EventNameAttribute>(inherit: true)?.Name
            ?? GetEventName(eventType.Name.Split('`')[0]);

    public static string GetEventName(string typeName) =>
        (typeName.EndsWith("Event", StringComparison.Ordinal) ? typeName[..^5] : typeName).ToSnakeCase();

    /// <summary>Returns the parameters of an event, with field names in snake case. Fields that are null are left
    /// out.</summary>
    public static Dictionary<string, object?> SerializeToDictionary(object eventData)
    {
        Dictionary<string, object?> parameters = [];
        foreach (var field in FieldsOf(eventData.GetType(), BindingFlags.Instance))
        {
            var value = field.GetValue(eventData);
            if (field.IsDefined(typeof(MixinAttribute)))
            {
                var inner = value ?? throw new InvalidOperationException($"{field.Name} is missing");
                foreach (var (name, mixed) in SerializeToDictionary(inner))
                    parameters[name] = mixed;
                continue;
            }

            value = CanonicalizeEventParameter(field.FieldType, value);
            if (value is null)
                continue;
            var key = field.Name.ToSnakeCase();
            if (value is string { Length: > MaxTextLength } text && field.IsDefined(typeof(ExplodeAttribute)))
            {
                foreach (var (part, i) in text.Chunk(MaxTextLength).Select((part, i) => (new string(part), i)))
                    parameters[i == 0 ? key : $"{key}_{i}"] = part;
            }
            else
            {
                parameters[key] = value;
            }
        }

        return parameters;
    }

    /// <summary>Converts a value to the form in which it is sent, or to null if it is left out.</summary>
    public static object? CanonicalizeEventParameter(Type fieldType, object? value) => value switch
    {
        ITypedEventCustomParameter custom => custom.Serialize(),
        null => null,
        Enum member => member.ToString().ToSnakeCase(),
        TimeZoneInfo zone => FormatOffset(zone.BaseUtcOffset),
        _ => value,
    };

    private static string FormatOffset(TimeSpan offset) =>
        offset.Hours.ToString("UTC+00;UTC-00;UTC+00") + (offset.Minutes == 0 ? "" : offset.Minutes.ToString("00"));

    /// <summary>Returns the public fields of a type, then those of its base types.</summary>
    private static IEnumerable<FieldInfo> FieldsOf(Type? type, BindingFlags kind)
    {
        for (; type is not null && type != typeof(object); type = type.BaseType)
        {
            foreach (var field in type.GetFields(kind | BindingFlags.Public | BindingFlags.DeclaredOnly))
                yield return field;
        }
    }

    private sealed class State
    {
        public Action<string, Dictionary<string, object?>>? DirectLogging { get; set; }
    }
}
