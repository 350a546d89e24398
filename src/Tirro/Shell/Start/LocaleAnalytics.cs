using System.Globalization;
using Modules.Geo;
using Orvo.Remoting.Analytics;
using Tirro.Events.Locale;

namespace Tirro.Shell;

/// <summary>Reports which language and country the application is used in.</summary>
internal static class LocaleAnalytics
{
    public static void OnDeviceSettings() => Analytics.Track(new DeviceSettings
    {
        Language = CultureInfo.CurrentCulture.Name, Country = Geo.LastResolvedCountry, EngineLang = GetSystemLanguage(),
    });

    /// <summary>The language without its region, such as "German".</summary>
    private static string GetSystemLanguage()
    {
        var culture = CultureInfo.CurrentUICulture;
        return culture.Name.Length == 0 ? "Unknown"
            : CultureInfo.GetCultureInfo(culture.TwoLetterISOLanguageName).EnglishName;
    }
}
