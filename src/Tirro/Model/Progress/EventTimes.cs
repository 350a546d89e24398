using Orvo.Core.Extensions;

namespace Tirro.Model;

/// <summary>Times of recorded events: in the profile they are UTC, to the second.</summary>
internal static class EventTimes
{
    public static JsonNode ToEventJson(this DateTime time) => time.ToUniversalTime().ToStandardizedString();

    /// <summary>The smallest date where none is stored. East of Greenwich that is none in local time.</summary>
    public static DateTime AsEventTime(this JsonNode json) => DateTime.SpecifyKind(
        json.AsText is { Length: > 0 } text ? text.ToStandardizedDateTime() : default, DateTimeKind.Utc);
}
