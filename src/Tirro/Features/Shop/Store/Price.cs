using System.Collections.Concurrent;
using System.Globalization;

namespace Tirro.Shopify;

/// <summary>Formats prices as in the country of their currency.</summary>
internal static class Price
{
    /// <summary>The short symbols of currencies. Others are written with their code.</summary>
    private const string Symbols =
        "AFN Af, ALL L, ARS $, AUD $, BAM KM, BBD $, BMD $, BND $, BOB Bs, BRL R$, BSD $, BWP P, BYN Br, BZD $, " +
        "CAD $, CLP $, CNY ¥, COP $, CUC $, CZK Kc, DKK kr, DOP $, EGP £, ERN Nfk, EUR €, FJD $, FKP £, GBP £, " +
        "GIP £, GMD D, GTQ Q, GYD $, HNL L, HRK Kn, HTG G, HUF Ft, IDR Rp, ISK Kr, JPY ¥, KES Sh, KYD $, LKR Rs, " +
        "LSL L, MDL L, MGA MK, MMK K, MOP P, MRU UM, MYR RM, MZN MTn, NAD $, NOK kr, NZD $, PAB B/., PEN S/., " +
        "PGK K, RON L, RSD din, SBD $, SDG £, SEK kr, SHP £, SLL Le, SOS Sh, SRD $, STN Db, SZL L, TJS SM, TMT m, " +
        "TOP T$, TTD $, TWD NT$, TZS Sh, UGX Sh, USD $, USN $, VUV Vt, XCD $, ZAR R, ZMW ZK, ZWL $";

    private static readonly Dictionary<string, string> SymbolOf =
        Symbols.Split(", ").ToDictionary(static entry => entry[..3], static entry => entry[4..]);

    private static readonly ConcurrentDictionary<string, NumberFormatInfo?> Formats = new();

    /// <summary>Formats a price. It returns an empty text if the amount isn't a positive number.</summary>
    public static string FormatPriceString(string amount, string currency)
    {
        if (!decimal.TryParse(amount, NumberStyles.Number, CultureInfo.InvariantCulture, out var value) || value <= 0)
            return "";
        if (Formats.GetOrAdd(currency, FormatOf) is not { } format)
            return string.Create(CultureInfo.InvariantCulture, $"{currency} {value:F2}");
        // A whole amount is written without decimals.
        return value.ToString(Math.Abs(value - Math.Round(value)) < 1e-7m ? "C0" : "C", format);
    }

    private static NumberFormatInfo? FormatOf(string currency)
    {
        var culture = CultureInfo.GetCultures(CultureTypes.SpecificCultures).FirstOrDefault(
            // The invariant culture has no region.
            culture => culture.Name.Length > 0 && new RegionInfo(culture.Name).ISOCurrencySymbol == currency);
        if (culture is null)
            return null;
        var format = (NumberFormatInfo)culture.NumberFormat.Clone();
        format.CurrencySymbol = SymbolOf.GetValueOrDefault(currency.ToUpperInvariant(), currency);
        return format;
    }
}
