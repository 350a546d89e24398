namespace Backend;

/// <summary>Creates all HTTP clients of the application. Requests to the cloud's own hosts go to the cloud, all others
/// to the network.</summary>
public sealed class WebServices
{
    /// <summary>The memory for all answers in progress: three of the longest films.</summary>
    private const long MaxBufferedBytes = 64 << 20;

    private readonly Cloud _cloud;
    private readonly ILink _link;
    private readonly HttpMessageInvoker _network = new(new NetworkHandler());

    private readonly DownloadLimit _downloads = new(TimeProvider.System, MaxBufferedBytes);

    internal WebServices(Cloud cloud, ILink link) => (_cloud, _link) = (cloud, link);

    /// <summary>For tests: called before each request. It may delay it, throw, or return an answer; null lets the
    /// request continue.</summary>
    public Func<HttpRequestMessage, Task<HttpResponseMessage?>>? Interceptor { get; set; }

    /// <summary>Creates a client whose answers are decompressed and have a known length.</summary>
    public HttpClient CreateClient(TimeSpan? timeout = null) =>
        new(new DecompressionHandler(new Handler(this), _downloads))
        {
            Timeout = timeout ?? TimeSpan.FromSeconds(30), MaxResponseContentBufferSize = DecompressionHandler.MaxBody,
        };

    internal void Close() => _network.Dispose();

    private async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
    {
        if (_cloud.SimulatesOffline)
            throw new HttpRequestException(HttpRequestError.NameResolutionError, "There is no network.");
        if (Interceptor is { } intercept && await intercept(request) is { } answer)
            return answer;
        var address = request.RequestUri ?? throw new InvalidOperationException("The request has no address.");
        if (_cloud.Options.ServersByHost.TryGetValue(address.Host, out var server))
        {
            request.RequestUri = new UriBuilder(address)
            {
                Scheme = server.Scheme, Host = server.Host, Port = server.Port,
            }.Uri;
        }
        else if (address.Host.EndsWith(CloudHosts.Domain, StringComparison.OrdinalIgnoreCase))
        {
            request.Headers.TryAddWithoutValidation(CloudProtocol.DeviceHeader, _cloud.DeviceToken);
            return await _link.SendAsync(request, cancellation);
        }

        var reply = await _network.SendAsync(request, cancellation).ConfigureAwait(false);
        reply.Content = await _downloads.Watch(reply.Content, cancellation).ConfigureAwait(false);
        return reply;
    }

    private sealed class Handler(WebServices services) : HttpMessageHandler
    {
        /// <summary>Answers on a pool thread, as a server in the network would.</summary>
        protected override async Task<HttpResponseMessage> SendAsync(
            HttpRequestMessage request, CancellationToken cancellation)
        {
            var sending = Task.Run(() => services.SendAsync(request, cancellation), cancellation);
            var answer = await sending.WaitAsync(cancellation).ConfigureAwait(false);
            answer.RequestMessage ??= request;
            return answer;
        }
    }
}
