using System.Globalization;
using Orvo.Usage;

namespace Orvo.Core.Utility;

// The other part is in Util/Text.
public static partial class Util
{
    /// <summary>Whether the application was installed on or after the day that the JSON text names, if it names
    /// one.</summary>
    public static bool CheckMinInstallDate(string json) =>
        JsonNode.Parse(json)["minInstallDate"] is not { Exists: true } day
        || UsageManager.InstallDate >= DateTime.ParseExact(day.AsText, "yyyyMMdd", CultureInfo.InvariantCulture);
}
