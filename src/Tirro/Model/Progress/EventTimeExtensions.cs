using Orvo.Core.Extensions;

namespace Tirro.Model;

/// <summary>Converts the times of events to JSON and back. The profile stores them in UTC, to the second.</summary>
internal static class EventTimeExtensions
{
    public static JsonNode ToEventJson(this DateTime time) => time.ToUniversalTime().ToStandardizedString();

    /// <summary>Reads a time in UTC. If none is stored, it returns the default date.</summary>
    public static DateTime AsEventTime(this JsonNode json) => DateTime.SpecifyKind(
        json.AsText is { Length: > 0 } text ? text.ToStandardizedDateTime() : default, DateTimeKind.Utc);
}
