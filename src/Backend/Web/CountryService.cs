using System.Globalization;
using System.Net;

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
        var locales = JsonNode.Parse(File.ReadAllBytes(catalogue))["locales"];
        List<string> listed = [.. locales.Items.SelectMany(static l => l.Members).Select(static m => m.Key)];
        return listed.Find(c => c.Equals(region, StringComparison.OrdinalIgnoreCase)) ?? listed.FirstOrDefault(region);
    }
}
