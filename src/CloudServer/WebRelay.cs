using System.Net.Http.Headers;
using Microsoft.Extensions.Primitives;

namespace CloudServer;

/// <summary>Hands requests over to the cloud's own hosts, whose names nobody could look up.</summary>
internal static class WebRelay
{
    public static async Task AnswerAsync(HttpContext context, CloudCore cloud, string host, string path)
    {
        using HttpRequestMessage request = new(
            new HttpMethod(context.Request.Method),
            new UriBuilder(Uri.UriSchemeHttps, host) { Path = path, Query = context.Request.QueryString.Value }.Uri);
        request.Options.Set(CloudWeb.Server, $"{context.Request.Scheme}://{context.Request.Host}/");
        if (context.Request.ContentLength is not null)
            request.Content = new StreamContent(context.Request.Body);
        foreach (var (name, values) in context.Request.Headers)
            if (!request.Headers.TryAddWithoutValidation(name, values.AsEnumerable()))
                request.Content?.Headers.TryAddWithoutValidation(name, values.AsEnumerable());

        using var answer = await cloud.Web.AnswerAsync(request);
        context.Response.StatusCode = (int)answer.StatusCode;
        Take(answer.Headers);
        Take(answer.Content.Headers);
        if (context.Response.StatusCode is not (StatusCodes.Status304NotModified or StatusCodes.Status204NoContent))
            await answer.Content.CopyToAsync(context.Response.Body);

        void Take(HttpHeaders headers)
        {
            foreach (var (name, values) in headers)
                context.Response.Headers[name] = new StringValues([.. values]);
        }
    }
}
