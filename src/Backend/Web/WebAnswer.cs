/*
 * Builds the HTTP responses that are given without a network, as plain text or as a JSON object.
 * Errors take the same path as other JSON answers, so they differ only in status and members.
 */
using System.Net;
using System.Text;

namespace Backend;

/// <summary>What a service in this process says.</summary>
internal static class WebAnswer
{
    public static HttpResponseMessage Text(string text, HttpStatusCode status = HttpStatusCode.OK) =>
        new(status) { Content = new StringContent(text) };

    public static HttpResponseMessage Json(params ReadOnlySpan<(string Name, JsonNode Value)> members) =>
        Json(HttpStatusCode.OK, members);

    public static HttpResponseMessage Json(
        HttpStatusCode status, params ReadOnlySpan<(string Name, JsonNode Value)> members)
    {
        // Members become properties of one object, so a call without members still answers with an
        // object and not with an empty body.
        var json = JsonNode.Object();
        foreach (var (name, value) in members)
            json[name] = value;
        return new(status) { Content = new StringContent(json.ToJson(), Encoding.UTF8, "application/json") };
    }

    /// <summary>An error in the form in which the services answer.</summary>
    public static HttpResponseMessage Error(HttpStatusCode status, string message) =>
        Json(status, ("result", "error"), ("status", "error"), ("message", message));
}
