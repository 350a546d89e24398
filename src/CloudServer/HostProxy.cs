using System.Net.Http.Headers;
using Microsoft.Extensions.Primitives;

namespace CloudServer;

/// <summary>Passes HTTP requests of devices on to the cloud's own hosts, whose names exist only inside the
/// cloud.</summary>
internal static class HostProxy
{
    /// <summary>The longest allowed request body, in bytes. Larger data is sent over the WebSocket.</summary>
    public const int MaxBodyLength = 64 << 10;

    public static async Task AnswerAsync(
        HttpContext context, CloudCore cloud, MemoryQuota memoryQuota, string host, string path)
    {
        if (context.Request.ContentLength > MaxBodyLength)
        {
            context.Response.StatusCode = StatusCodes.Status413PayloadTooLarge;
            return;
        }

        if (Uri.CheckHostName(host) != UriHostNameType.Dns)
        {
            context.Response.StatusCode = StatusCodes.Status404NotFound;
            return;
        }

        using HttpRequestMessage request = new(
            new HttpMethod(context.Request.Method),
            new UriBuilder(Uri.UriSchemeHttps, host) { Path = path, Query = context.Request.QueryString.Value }.Uri);
        var address = MemoryQuota.GetNetworkKey(context.Connection.RemoteIpAddress);
        request.Options.Set(HostRouter.ServerUrl, $"{context.Request.Scheme}://{context.Request.Host}/");
        request.Options.Set(HostRouter.ClientAddress, address);
        if (context.Request.ContentLength is not null)
        {
            // Read the body before waiting for memory, so that a slow sender holds none. The web server handles a
            // sender that disconnects.
            MemoryStream body = new();
            await context.Request.Body.CopyToAsync(body, context.RequestAborted);
            request.Content = new ByteArrayContent(body.ToArray());
        }

        foreach (var (name, values) in context.Request.Headers)
        {
            if (!request.Headers.TryAddWithoutValidation(name, values.AsEnumerable()))
                request.Content?.Headers.TryAddWithoutValidation(name, values.AsEnumerable());
        }

        using var answer = await AnswerInTurnAsync();
        context.Response.StatusCode = (int)answer.StatusCode;
        CopyHeaders(answer.Headers);
        CopyHeaders(answer.Content.Headers);
        if (context.Response.StatusCode is not (StatusCodes.Status304NotModified or StatusCodes.Status204NoContent))
            await answer.Content.CopyToAsync(context.Response.Body, context.RequestAborted);

        async Task<HttpResponseMessage> AnswerInTurnAsync()
        {
            // Requests to each host have a queue of their own.
            using var lease = await memoryQuota.AcquireAsync(
                address, (int)(context.Request.ContentLength ?? 0), context.RequestAborted, queueKeys: host);
            return await cloud.Web.AnswerAsync(request);
        }

        void CopyHeaders(HttpHeaders headers)
        {
            foreach (var (name, values) in headers)
                context.Response.Headers[name] = new StringValues([.. values]);
        }
    }
}
