/*
 * Routes the requests of all clients made here, either to a service in this process or to the
 * network. A request passes from the client through the unpacking handler and the nested handler
 * to the private SendAsync, which picks the route by host name. The host table is filled once in
 * the constructor, and the clients share one network invoker, which lives until Close.
 */
using System.Net;

namespace Backend;

/// Where every web client of the application comes from. The cloud's own hosts are answered in this process, as a
/// server would; all others are reached as they are.
public sealed class WebServices
{
    private readonly Cloud _cloud;
    private readonly Dictionary<string, Func<HttpRequestMessage, Task<HttpResponseMessage>>> _hosts =
        new(StringComparer.OrdinalIgnoreCase);
    /// <summary>
    /// Unpacking is left to UnpackingHandler, which covers local answers too. Cookies are off
    /// because a shared jar would carry them from one client to another.
    /// </summary>
    private readonly HttpMessageInvoker _network = new(new SocketsHttpHandler
    {
        AutomaticDecompression = DecompressionMethods.None, UseCookies = false,
    });

    internal WebServices(Cloud cloud)
    {
        _cloud = cloud;
        // Without a content folder these three hosts get no entry, so their requests go on to the
        // network.
        if (cloud.Options.ContentFolder is { } folder)
        {
            _hosts[CloudHosts.Content] = new ContentService(folder).AnswerAsync;
            _hosts[CloudHosts.Flows] = new FlowService(cloud, Path.Combine(folder, "flows.json")).AnswerAsync;
            _hosts[CloudHosts.Shop] = new ShopService(Path.Combine(folder, "shop.json")).AnswerAsync;
        }

        CountryService country = new(cloud.Options.ContentFolder, cloud.Options.SongCatalogue);
        _hosts[CloudHosts.Country] = request => Task.FromResult(country.Answer(request));
        _hosts[CloudHosts.Links] = new LinkService(cloud).AnswerAsync;
        // The whole host is answered, whatever the path. An empty body gives status 204 instead of
        // 200.
        foreach (var (address, body) in CloudHosts.Connectivity)
            _hosts[new Uri(address).Host] = _ => Task.FromResult(
                WebAnswer.Text(body, body.Length == 0 ? HttpStatusCode.NoContent : HttpStatusCode.OK));
    }

    /// For tests: may answer, delay or break any call before its host sees it. None leaves it to the host.
    public Func<HttpRequestMessage, Task<HttpResponseMessage?>>? Interference { get; set; }

    /// Bodies arrive unpacked, with their length.
    public HttpClient CreateClient(TimeSpan? timeout = null) =>
        new(new UnpackingHandler(new Handler(this)))
        {
            Timeout = timeout ?? TimeSpan.FromSeconds(30), MaxResponseContentBufferSize = UnpackingHandler.LargestBody,
        };

    /// <summary>
    /// Disposing a client leaves the invoker open for the others, so it has to be closed here, once
    /// no client needs the network.
    /// </summary>
    internal void Close() => _network.Dispose();

    /// <summary>
    /// The order matters: being offline beats everything, then comes the interference, then a
    /// configured server, and only then a local service.
    /// </summary>
    private async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
    {
        if (_cloud.IsOffline)
            throw new HttpRequestException(HttpRequestError.NameResolutionError, "There is no network.");
        if (Interference is { } interfere && await interfere(request) is { } answer)
            return answer;
        var address = request.RequestUri ?? throw new InvalidOperationException("The request has no address.");
        if (_cloud.Options.Servers.TryGetValue(address.Host, out var server))
            request.RequestUri = new UriBuilder(address)
            {
                Scheme = server.Scheme, Host = server.Host, Port = server.Port,
            }.Uri;
        else if (_hosts.TryGetValue(address.Host, out var service))
            return await AnswerAsync(service, request);
        return await _network.SendAsync(request, cancellation);
    }

    private static async Task<HttpResponseMessage> AnswerAsync(
        Func<HttpRequestMessage, Task<HttpResponseMessage>> service, HttpRequestMessage request)
    {
        // A local service must fail as a remote one would, with a status instead of an exception.
        // Format and cloud errors count as the caller's mistake and show their message; others are
        // logged and answered in general words.
        try
        {
            return await service(request);
        }
        catch (Exception error) when (error is FormatException or CloudException)
        {
            return WebAnswer.Error(HttpStatusCode.BadRequest, error.Message);
        }
        catch (Exception error)
        {
            LogOutput.WriteException(error, $"Answer of {request.RequestUri?.Host}");
            return WebAnswer.Error(HttpStatusCode.InternalServerError, "The service has failed.");
        }
    }

    private sealed class Handler(WebServices services) : HttpMessageHandler
    {
        /// From another thread, as a server would answer.
        protected override async Task<HttpResponseMessage> SendAsync(
            HttpRequestMessage request, CancellationToken cancellation)
        {
            var sending = Task.Run(() => services.SendAsync(request, cancellation), cancellation);
            // Local services get no cancellation token, so only the waiting ends on a timeout,
            // while the service itself runs on.
            var answer = await sending.WaitAsync(cancellation);
            // Local answers don't name their request, unlike those from the network.
            answer.RequestMessage ??= request;
            return answer;
        }
    }
}
