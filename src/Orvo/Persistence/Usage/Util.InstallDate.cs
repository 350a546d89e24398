using System.Globalization;
using Orvo.Usage;

namespace Orvo.Core.Utility;

// The other part is in Util/Text.
public static partial class Util
{
    /// <summary>Whether the app was installed on or after the day "minInstallDate" of a JSON text. True if the text has
    /// no such day.</summary>
    public static bool CheckMinInstallDate(string json) =>
        JsonNode.Parse(json)["minInstallDate"] is not { Exists: true } day
        || UsageManager.InstallDate >= DateTime.ParseExact(day.AsText, "yyyyMMdd", CultureInfo.InvariantCulture);
}
