/*
 * Converts the usage counters to a JSON object and back. The getter writes the dates with their
 * UTC offset and the setter reads them through ParseDate in the same format, so the keys and the
 * format must match on both sides. TirroUsageModel changes the counters by replacing the whole
 * value with a copy.
 */
using System.Globalization;
using Orvo.Core.User;
using Orvo.Persistence;

namespace Tirro.Model;

/// <summary>The counters of <see cref="UsageModel"/> that follow the learner from device to device.</summary>
public record struct PersistentUsageData() : IJsonSerializable
{
    /// <summary>
    /// The offset keeps the moment the same across time zones: 10:00:00 +02:00 is read as 08:00:00
    /// where the local offset is zero. Fractions of a second are lost.
    /// </summary>
    private const string DateFormat = @"yyyy-MM-dd HH\:mm\:ss zzz";

    public int sessionCount;
    public string firstVersion = UsageModel.FirstVersionInitialValue;
    public DateTime sessionBegin;
    public DateTime sessionEnd;
    public string firstLaunch = UsageModel.FirstLaunchInitialValue;

    public JsonNode Json
    {
        readonly get
        {
            var json = JsonNode.Object();
            json["first_launch"] = firstLaunch;
            json["first_version"] = firstVersion;
            json["session_begin"] = sessionBegin.ToString(DateFormat, CultureInfo.InvariantCulture);
            json["session_end"] = sessionEnd.ToString(DateFormat, CultureInfo.InvariantCulture);
            json["session_count"] = sessionCount;
            return json;
        }
        set
        {
            // Null or empty text falls back to the value that a new instance starts with.
            firstLaunch = value["first_launch"].AsText is { Length: > 0 } time
                ? time
                : UsageModel.FirstLaunchInitialValue;
            firstVersion = value["first_version"].AsText is { Length: > 0 } version
                ? version
                : UsageModel.FirstVersionInitialValue;
            sessionBegin = ParseDate(value["session_begin"].AsText);
            sessionEnd = ParseDate(value["session_end"].AsText);
            sessionCount = value["session_count"].AsInt;
        }
    }

    /// <summary>Parses a date, and returns it in local time. A damaged text gives the default date.</summary>
    public static DateTime ParseDate(string text) =>
        DateTime.TryParseExact(text, DateFormat, CultureInfo.InvariantCulture, DateTimeStyles.None, out var date)
            ? date
            : default;
}
