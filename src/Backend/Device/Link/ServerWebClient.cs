using System.Net;

namespace Backend;

/// <summary>Sends HTTP requests for the cloud's own hosts to a server. Answers some itself, such as those for content
/// that is installed with the program.</summary>
internal sealed class ServerWebClient(CloudOptions options, Uri server) : IDisposable
{
    private readonly HttpMessageInvoker _network = new(new NetworkHandler(useProxy: !server.IsLoopback));
    private readonly ContentService? _content = options.ContentFolder is { } folder ? new(folder) : null;
    private readonly CountryService _country = new(options.ContentFolder, options.SongCatalogue);

    public async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
    {
        var address = request.RequestUri!;
        switch (address.Host)
        {
            // The country of this device is meant, not that of the server.
            case CloudHosts.Country:
                return _country.Answer(request);
            case CloudHosts.Links when await LinkService.ResolveOfflineAsync(request) is { } resolved:
                return resolved;
            // The list of versions that may no longer run must come from the server: an installed one is as old as the
            // program.
            case CloudHosts.Content when _content is not null && address.AbsoluteUri != CloudHosts.KillSwitch:
                var installed = await _content.AnswerAsync(request);
                if (installed.StatusCode != HttpStatusCode.NotFound)
                    return installed;
                break;
        }

        request.RequestUri = new Uri(server, $"{CloudProtocol.WebPath}/{address.Host}{address.PathAndQuery}");
        return await _network.SendAsync(request, cancellation);
    }

    public void Dispose() => _network.Dispose();
}
