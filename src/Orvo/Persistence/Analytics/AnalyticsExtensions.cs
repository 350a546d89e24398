using Orvo.Core.Extensions;

namespace Orvo.Remoting.Analytics;

/// <summary>Reports errors, split into parts that are short enough for every service.</summary>
public static class AnalyticsExtensions
{
    // A message and a stack trace each get up to 7 parameters of 100 characters.
    public const int SliceCount = 7;
    public const int SliceLength = 100;

    /// <summary>Texts that are removed to save space, in this order. Some of the longer ones never match, because a
    /// shorter text before them has already removed their beginning.</summary>
    public static readonly IReadOnlyList<string> FilteredStrings =
    [
        "System.Collections.Generic.", "System.Collections.", "System.", "Engine.", "Orvo.Activity.", "Orvo.Config.",
        "Orvo.Core.",
        "Orvo.Core.Linked.", "Orvo.Core.Persistence.", "Orvo.Core.User.", "Orvo.Core.Utility.", "Orvo.Persistence.",
        "Orvo.Remoting.Config.", "Orvo.Remoting.Utility.Collections.", "Orvo.Remoting.Utility.", "Orvo.Remoting.",
        "Orvo.Remoting.Persistence.", "Orvo.Remoting.Configs.", "Orvo.Remoting.User.", "Orvo.Remoting.Analytics.",
        "Orvo.Remoting.Components.", "Orvo.Remoting.Authentication.", "Orvo.Remoting.DeepLinking.", "Orvo.Signaling.",
        "Orvo.UI.",
        "Orvo.UI.View", "Orvo.UI.Visual", "Orvo.Utility.String.", "Orvo.Utility.Collections.", "Orvo.Utility.",
        "Assets/Scripts/",
        " (at <00000000000000000000000000000000>:0)", "00000000000000000000000000000000",
    ];

    public static void Track(this IAnalytics analytics, string name) => analytics.Track(name, []);

    public static void Track(this IAnalytics analytics, string name, string key, object? value) =>
        analytics.Track(name, new() { [key] = value });

    public static void Track(
        this IAnalytics analytics, string name, string message, string stackTrace, LogLevel logType)
    {
        try
        {
            analytics.Track(name, CreateDictForStackTraceParams(message, stackTrace, logType));
        }
        catch (Exception error)
        {
            Log.Warning("[track] " + error);
        }
    }

    /// <summary>Returns the parameters with which an error is reported.</summary>
    public static Dictionary<string, object?> CreateDictForStackTraceParams(
        string message, string stackTrace, LogLevel logType)
    {
        try
        {
            // Redacted before the text is split, since a name that is cut in two wouldn't be recognised.
            message = PrivacyFilter.Redact(message);
            stackTrace = PrivacyFilter.Redact(stackTrace);
            foreach (var filtered in FilteredStrings)
            {
                stackTrace = stackTrace.Replace(filtered, "");
                message = message.Replace(filtered, "");
            }

            Dictionary<string, object?> parameters = new()
            {
                ["type"] = logType == LogLevel.Message ? "log" : logType.ToString().ToSnakeCase(),
            };
            for (var i = 1; i <= SliceCount; i++)
            {
                parameters[$"message_{i}"] = GetSlice(message, i);
                parameters[$"stack_trace_{i}"] = GetSlice(stackTrace, i);
            }

            return parameters;
        }
        catch (Exception error)
        {
            Log.Message(error.ToString());
            return [];
        }
    }

    private static string GetSlice(string text, int number) =>
        string.Concat(text.Skip((number - 1) * SliceLength).Take(SliceLength));
}
