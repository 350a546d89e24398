using System.Globalization;

namespace Tirro;

/// <summary>Numbers and dates are written in English, like all texts of the application. Otherwise, a diploma could
/// have the date of another calendar, and some languages write a minus sign that isn't read as one again.</summary>
internal static class EnglishFormats
{
    /// <summary>Sets these formats for all threads. Language and region stay those of the user.</summary>
    public static void Use()
    {
        var culture = (CultureInfo)CultureInfo.CurrentCulture.Clone();
        culture.NumberFormat = NumberFormatInfo.InvariantInfo;
        culture.DateTimeFormat = DateTimeFormatInfo.InvariantInfo;
        CultureInfo.CurrentCulture = CultureInfo.DefaultThreadCurrentCulture = culture;
    }
}
