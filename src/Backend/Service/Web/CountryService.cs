using System.Globalization;
using System.Net;
using System.Text;
using System.Text.Json;

namespace Backend;

/// <summary>Answers HTTP requests for the country of the device, which is taken from the system's region.</summary>
internal sealed class CountryService(string? contentFolder, string songCatalogue)
{
    public HttpResponseMessage Answer(HttpRequestMessage request) => request.RequestUri?.AbsolutePath switch
    {
        "/resolve" => WebResponses.Json(("result", "ok"), ("Country", FindCountry()), ("Region", ""), ("City", "")),
        // No profile depends on a country here.
        "/updateProfiles" => WebResponses.Json(("result", "ok")),
        _ => WebResponses.Error(HttpStatusCode.NotFound, "There is no such operation."),
    };

    /// <summary>Returns the device's country if the song catalogue lists it, otherwise the first listed one, since
    /// there are no songs for others.</summary>
    private string FindCountry()
    {
        var region = RegionInfo.CurrentRegion.TwoLetterISORegionName;
        var catalogue = Path.Combine(contentFolder ?? "", songCatalogue);
        if (!File.Exists(catalogue))
            return region;
        var countries = ReadCountries(File.ReadAllBytes(catalogue));
        return countries.Find(c => c.Equals(region, StringComparison.OrdinalIgnoreCase))
            ?? countries.FirstOrDefault(region);
    }

    /// <summary>Reads only the countries from the song catalogue, and skips the thousands of songs.</summary>
    private static List<string> ReadCountries(ReadOnlySpan<byte> catalogue)
    {
        const int catalogueDepth = 1, localeDepth = 3;
        List<string> countries = [];
        var byteOrderMark = Encoding.UTF8.Preamble;
        Utf8JsonReader json = new(catalogue.StartsWith(byteOrderMark) ? catalogue[byteOrderMark.Length..] : catalogue);
        try
        {
            while (json.Read())
            {
                if (json.TokenType == JsonTokenType.PropertyName
                    && !(json.CurrentDepth == catalogueDepth && json.ValueTextEquals("locales")))
                {
                    if (json.CurrentDepth == localeDepth)
                        countries.Add(json.GetString()!);
                    json.Skip();
                }
            }
        }
        catch (JsonException error)
        {
            throw new FormatException("The song catalogue can't be read: " + error.Message, error);
        }

        return countries;
    }
}
