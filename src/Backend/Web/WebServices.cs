using System.Net;

namespace Backend;

/// Where every web client of the application comes from. Configured hosts are answered in this process, as a server
/// would; all others are reached as they are.
public sealed class WebServices
{
    private readonly Cloud _cloud;
    private readonly Dictionary<string, Func<HttpRequestMessage, Task<HttpResponseMessage>>> _hosts = new(StringComparer.OrdinalIgnoreCase);
    private readonly Dictionary<string, Uri> _servers = new(StringComparer.OrdinalIgnoreCase);
    private readonly SocketsHttpHandler _network = new() { AutomaticDecompression = DecompressionMethods.None };

    internal WebServices(Cloud cloud)
    {
        _cloud = cloud;
        if (cloud.Options.ContentFolder is { } folder)
            _hosts[CloudHosts.Content] = new ContentService(folder).AnswerAsync;
        _hosts[CloudHosts.Country] = new CountryService(cloud.Options.ContentFolder).AnswerAsync;
        _hosts[CloudHosts.Links] = new LinkService(cloud).AnswerAsync;
        foreach (var (address, body) in CloudHosts.Connectivity)
            _hosts[new Uri(address).Host] = _ => Task.FromResult(new HttpResponseMessage(
                body.Length == 0 ? HttpStatusCode.NoContent : HttpStatusCode.OK) { Content = new StringContent(body) });
    }

    /// For tests: may answer, delay or break any call before its service sees it.
    public Func<HttpRequestMessage, Task<HttpResponseMessage?>>? Interference { get; set; }

    /// Sends what is meant for this host to a real server from now on.
    public void PointAt(string host, Uri server) => _servers[host] = server;

    /// Bodies arrive unpacked, with their length.
    public HttpClient CreateClient(TimeSpan? timeout = null) =>
        new(new UnpackingHandler(new Handler(this)), disposeHandler: false) { Timeout = timeout ?? TimeSpan.FromSeconds(30) };

    private async Task<HttpResponseMessage?> AnswerAsync(HttpRequestMessage request)
    {
        if (_cloud.IsOffline)
            throw new HttpRequestException(HttpRequestError.NameResolutionError, "There is no network.");
        if (Interference is { } interfere && await interfere(request) is { } answer)
            return answer;
        var address = request.RequestUri ?? throw new InvalidOperationException("The request has no address.");
        if (_servers.TryGetValue(address.Host, out var server))
        {
            request.RequestUri = new Uri(server, address.PathAndQuery);
            return null;
        }

        return _hosts.TryGetValue(address.Host, out var service) ? await service(request) : null;
    }

    private sealed class Handler(WebServices services) : HttpMessageHandler
    {
        private readonly HttpMessageInvoker _network = new(services._network, disposeHandler: false);

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
        {
            // A server would answer from another thread too.
            var answer = await Task.Run(() => services.AnswerAsync(request), cancellation).WaitAsync(cancellation);
            answer ??= await _network.SendAsync(request, cancellation);
            answer.RequestMessage ??= request;
            return answer;
        }
    }
}
