using System.Globalization;

namespace Backend;

/// Tells where the device is, as far as the system's region tells it.
internal sealed class CountryService(string? contentFolder)
{
    public Task<HttpResponseMessage> AnswerAsync(HttpRequestMessage request)
    {
        var answer = JsonNode.Object();
        answer["result"] = "ok";
        if (request.RequestUri!.AbsolutePath == "/resolve")
        {
            answer["Country"] = Country();
            answer["Region"] = "";
            answer["City"] = "";
        }

        return Task.FromResult(new HttpResponseMessage { Content = new StringContent(answer.ToJson()) });
    }

    /// A country that the catalogue does not list would mean no songs at all, so its first one stands in for others.
    private string Country()
    {
        var region = RegionInfo.CurrentRegion.TwoLetterISORegionName;
        var catalogue = Path.Combine(contentFolder ?? "", "countries.json");
        if (!File.Exists(catalogue))
            return region;
        List<string> listed = [.. JsonNode.Parse(File.ReadAllBytes(catalogue)).Items.Select(c => c.AsText)];
        return listed.Find(c => c.Equals(region, StringComparison.OrdinalIgnoreCase)) ?? listed.FirstOrDefault() ?? region;
    }
}
