using System.Net;
using System.Text;

namespace Backend;

/// <summary>Creates the HTTP responses of the cloud's services.</summary>
internal static class WebResponses
{
    public static HttpResponseMessage Text(string text, HttpStatusCode status = HttpStatusCode.OK) =>
        new(status) { Content = new StringContent(text) };

    public static HttpResponseMessage Json(params ReadOnlySpan<(string Name, JsonNode Value)> members) =>
        Json(HttpStatusCode.OK, members);

    public static HttpResponseMessage Json(
        HttpStatusCode status, params ReadOnlySpan<(string Name, JsonNode Value)> members)
    {
        var json = JsonNode.Object();
        foreach (var (name, value) in members)
            json[name] = value;
        return new(status) { Content = new StringContent(json.ToJson(), Encoding.UTF8, "application/json") };
    }

    /// <summary>Creates an error as JSON. It has both "result" and "status", since the application reads one or the
    /// other, depending on the service.</summary>
    public static HttpResponseMessage Error(HttpStatusCode status, string message) =>
        Json(status, ("result", "error"), ("status", "error"), ("message", message));
}
