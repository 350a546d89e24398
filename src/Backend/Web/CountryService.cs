using System.Globalization;
using System.Net;
using System.Text;
using System.Text.Json;

namespace Backend;

/// <summary>Tells where the device is, as far as the system's region tells it.</summary>
internal sealed class CountryService(string? contentFolder, string songCatalogue)
{
    public HttpResponseMessage Answer(HttpRequestMessage request) => request.RequestUri?.AbsolutePath switch
    {
        "/resolve" => WebAnswer.Json(("result", "ok"), ("Country", Country()), ("Region", ""), ("City", "")),
        // Profiles hold nothing that depends on a country.
        "/updateProfiles" => WebAnswer.Json(("result", "ok")),
        _ => WebAnswer.Error(HttpStatusCode.NotFound, "There is no such operation."),
    };

    /// <summary>The catalogue offers no songs in a country that it does not list, so its first one stands in for
    /// others.</summary>
    private string Country()
    {
        var region = RegionInfo.CurrentRegion.TwoLetterISORegionName;
        var catalogue = Path.Combine(contentFolder ?? "", songCatalogue);
        if (!File.Exists(catalogue))
            return region;
        var listed = Listed(File.ReadAllBytes(catalogue));
        return listed.Find(c => c.Equals(region, StringComparison.OrdinalIgnoreCase)) ?? listed.FirstOrDefault(region);
    }

    /// <summary>The catalogue may hold thousands of songs for each country, of which nothing is needed here.</summary>
    private static List<string> Listed(ReadOnlySpan<byte> catalogue)
    {
        const int ofCatalogue = 1, ofLocale = 3;
        List<string> listed = [];
        var mark = Encoding.UTF8.Preamble;
        Utf8JsonReader json = new(catalogue.StartsWith(mark) ? catalogue[mark.Length..] : catalogue);
        try
        {
            while (json.Read())
                if (json.TokenType == JsonTokenType.PropertyName
                    && !(json.CurrentDepth == ofCatalogue && json.ValueTextEquals("locales")))
                {
                    if (json.CurrentDepth == ofLocale)
                        listed.Add(json.GetString()!);
                    json.Skip();
                }
        }
        catch (JsonException error)
        {
            throw new FormatException("The song catalogue can't be read: " + error.Message, error);
        }

        return listed;
    }
}
