/*
 * Judges the network by comparing what URLs return with the text expected of them. The
 * Connectivity, created on first access, gets one tester for each URL. A tester runs Check, which
 * turns a request into a short text: "ok", or the reason why the answer doesn't count.
 */
using System.Text;

namespace Orvo.Remoting;

/// <summary>Checks the network by requesting URLs with known responses. A captive portal, which answers every request
/// itself, thus doesn't count as the internet.</summary>
public sealed class UrlConnectivity(string id, IEnumerable<(string Url, string Response)> urlAndResponseList)
{
    private const int IntervalSeconds = 30;
    private static readonly TimeSpan ShortTimeout = TimeSpan.FromSeconds(15);

    private readonly HttpClient _httpShortTimeout = NetworkResource.CreateClient(ShortTimeout);
    private Connectivity? _connectivity;

    public Connectivity Connectivity => _connectivity ??= new(
        id, urlAndResponseList.Select(p => new Connectivity.Tester(() => Check(p.Url, p.Response), p.Url)),
        IntervalSeconds);

    public bool IsConnectionAvailable => Connectivity.IsConnectionAvailable;

    public static async Task<bool> CheckResponse(HttpResponseMessage httpResponse, string expectedResponse)
    {
        await using var body = await httpResponse.Content.ReadAsStreamAsync();
        // Compares bytes with characters, so the expected text must be ASCII: "é" is one character
        // but two bytes. Length also needs a buffered body, which GetAsync provides by default.
        if (body.Length != expectedResponse.Length)
            return false;
        var buffer = new byte[expectedResponse.Length];
        return await body.ReadAtLeastAsync(buffer, buffer.Length, throwOnEndOfStream: false) == buffer.Length
            && Encoding.UTF8.GetString(buffer) == expectedResponse;
    }

    private async Task<string> Check(string url, string expectedResponse)
    {
        // A failed connection or a timeout throws here instead of giving a text.
        using var response = await _httpShortTimeout.GetAsync(url);
        if (!response.IsSuccessStatusCode)
            return $"Code: {response.StatusCode}";
        return await CheckResponse(response, expectedResponse) ? "ok" : "response_mismatch";
    }
}
