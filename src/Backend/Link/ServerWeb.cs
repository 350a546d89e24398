using System.Net;

namespace Backend;

/// <summary>Asks a server what the cloud answers over HTTP. Content that came with the program need not come
/// again.</summary>
internal sealed class ServerWeb(CloudOptions options, Uri server) : IDisposable
{
    private readonly HttpMessageInvoker _network = new(new SocketsHttpHandler { UseCookies = false });
    private readonly ContentService? _content = options.ContentFolder is { } folder ? new(folder) : null;
    private readonly CountryService _country = new(options.ContentFolder, options.SongCatalogue);

    public async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
    {
        var address = request.RequestUri!;
        switch (address.Host)
        {
            // Where this device is, not where the server is.
            case CloudHosts.Country:
                return _country.Answer(request);
            case CloudHosts.Links when await LinkService.ResolveAloneAsync(request) is { } found:
                return found;
            // It tells which versions may no longer run, so a version's own file can't know.
            case CloudHosts.Content when _content is not null && address.AbsoluteUri != CloudHosts.KillSwitch:
                var own = await _content.AnswerAsync(request);
                if (own.StatusCode != HttpStatusCode.NotFound)
                    return own;
                break;
        }

        request.RequestUri = new Uri(server, $"{Frame.WebPath}/{address.Host}{address.PathAndQuery}");
        return await _network.SendAsync(request, cancellation);
    }

    public void Dispose() => _network.Dispose();
}
