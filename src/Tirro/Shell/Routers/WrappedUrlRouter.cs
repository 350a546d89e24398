using Orvo.Remoting.Storage;

namespace Tirro.Shell;

/// <summary>Resolves short URLs that never change. A JSON file maps them to the current ones.</summary>
public sealed class WrappedUrlRouter : RouterComponent
{
    private Promise<JsonNode>? _nodes;

    public required IAssetProvider Assets { get; init; }

    /// <summary>The router that opens the resolved URL.</summary>
    public required IRouter OnUnwrapRouter { get; init; }

    /// <summary>Completes a short URL before it is resolved, with the node that it names.</summary>
    public Func<string, JsonNode, string> CompleteUrl { get; init; } = static (uri, _) => uri;

    /// <summary>The path of the JSON file. It holds a node for each short URL, with its "link".</summary>
    public string JsonPath { get; init; } = "activity_nodes.json";

    public override string Canonicalize(string uri) => uri;

    /// <summary>Resolves the URL and opens it. The JSON file is loaded once, or again after a failure. An unknown URL
    /// is rejected, since it would lead here again and again.</summary>
    public override Promise Route(string uri, string? path)
    {
        if (_nodes is null || _nodes.Error is not null)
            _nodes = PerformFetch(JsonPath);
        var startLocation = RouterSingleton.CurrentLocation;
        return _nodes.Then(nodes =>
        {
            // The learner has opened another page while the file loaded, so this navigation never completes.
            if (RouterSingleton.CurrentLocation != startLocation)
                return new Promise();
            var completeUrl = CompleteUrl(uri, nodes[GetName(uri)]);
            return UnwrapUrl(nodes, completeUrl) is var link && link != completeUrl
                ? OnUnwrapRouter.Route(link, null)
                : Promise.Rejected(new RouteNotFoundException($"{uri} stands for no other URL"));
        });
    }

    /// <summary>Returns the link of a short URL, with the parameters of both. Those of the link come first.</summary>
    internal static string UnwrapUrl(JsonNode nodes, string wrappedUrl)
    {
        var name = GetName(wrappedUrl);
        if (!nodes.Has(name))
        {
            Log.Error("Can't unwrap url: " + wrappedUrl);
            return wrappedUrl;
        }

        var link = nodes[name]["link"].AsText;
        return RouterSingleton.ReplaceUrlParameters(
            link, RouterSingleton.GetUrlParameters(link).Concat(RouterSingleton.GetUrlParameters(wrappedUrl)));
    }

    private Promise<JsonNode> PerformFetch(string path) => Assets.Json(Url.Parse(path).ToString());

    private static string GetName(string wrappedUrl) => wrappedUrl.Split('?')[0].TrimEnd('/');
}
