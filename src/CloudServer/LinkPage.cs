using System.Text.Encodings.Web;
using Microsoft.AspNetCore.Http.Features;

namespace CloudServer;

/// <summary>The web page for links that lead into the application, with a button that opens it.</summary>
internal static class LinkPage
{
    public static Task WriteAsync(HttpContext context)
    {
        // Use the raw path, since a shared link contains an escaped route.
        var link = context.Features.GetRequiredFeature<IHttpRequestFeature>().RawTarget.TrimStart('/');
        context.Response.ContentType = "text/html; charset=utf-8";
        return context.Response.WriteAsync($$"""
            <!DOCTYPE html>
            <html lang="en">
            <meta name="viewport" content="width=device-width">
            <title>Tirro</title>
            <style>
              body {
                font: 18px/1.5 Inter, sans-serif; text-align: center; margin: 20vh 24px;
                color: #1D2136; background: #F8F5F1;
              }
              a {
                display: inline-block; padding: 14px 32px; border-radius: 28px; text-decoration: none;
                color: white; background: #BF4325;
              }
            </style>
            <h1>This opens in Tirro</h1>
            <p><a href="{{HtmlEncoder.Default.Encode(CloudLinks.Scheme + link)}}">Open Tirro</a></p>
            <p>Nothing happens? Start Tirro once on this computer, then try again.</p>
            </html>
            """);
    }
}
