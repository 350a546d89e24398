using System.Net;

namespace Backend;

/// <summary>Answers HTTP requests to the cloud's own hosts. Can be called from any thread.</summary>
internal sealed class HostRouter
{
    /// <summary>The URL at which the caller has reached the server; not set within this process.</summary>
    public static readonly HttpRequestOptionsKey<string> ServerUrl = new(nameof(ServerUrl));

    /// <summary>The network address of the caller; not set within this process.</summary>
    public static readonly HttpRequestOptionsKey<string> ClientAddress = new(nameof(ClientAddress));

    private readonly Dictionary<string, Func<HttpRequestMessage, Task<HttpResponseMessage>>> _services =
        new(StringComparer.OrdinalIgnoreCase);

    public HostRouter(CloudCore cloud)
    {
        if (cloud.Options.ContentFolder is { } folder)
        {
            _services[CloudHosts.Content] = new ContentService(folder).AnswerAsync;
            _services[CloudHosts.Flows] = new FlowService(cloud, Path.Combine(folder, "flows.json")).AnswerAsync;
            _services[CloudHosts.Messages] =
                new ContentService(Path.Combine(folder, "templates"), "Templates/").AnswerAsync;
            _services[CloudHosts.Shop] = new ShopService(Path.Combine(folder, "shop.json")).AnswerAsync;
        }

        CountryService country = new(cloud.Options.ContentFolder, cloud.Options.SongCatalogue);
        _services[CloudHosts.Country] = request => Task.FromResult(country.Answer(request));
        _services[CloudHosts.Links] = new LinkService(cloud).AnswerAsync;
        foreach (var (address, body) in CloudHosts.Connectivity)
        {
            _services[new Uri(address).Host] = _ => Task.FromResult(
                WebResponses.Text(body, body.Length == 0 ? HttpStatusCode.NoContent : HttpStatusCode.OK));
        }
    }

    /// <summary>Returns the network address of a request's caller; empty within this process.</summary>
    public static string AddressOf(HttpRequestMessage request) =>
        request.Options.TryGetValue(ClientAddress, out var address) ? address : "";

    public async Task<HttpResponseMessage> AnswerAsync(HttpRequestMessage request)
    {
        var host = request.RequestUri?.Host ?? "";
        try
        {
            return _services.TryGetValue(host, out var service)
                ? await service(request)
                : WebResponses.Error(HttpStatusCode.NotFound, "There is no such host.");
        }
        catch (Exception error) when (error is FormatException or CloudException)
        {
            return WebResponses.Error(HttpStatusCode.BadRequest, error.Message);
        }
        catch (ObjectDisposedException)
        {
            // The application is ending.
            return WebResponses.Error(HttpStatusCode.ServiceUnavailable, "The cloud has closed.");
        }
        catch (Exception error)
        {
            LogOutput.WriteException(error, $"Answer of {host}");
            return WebResponses.Error(HttpStatusCode.InternalServerError, "The service has failed.");
        }
    }
}
