using Orvo.Remoting.Storage;

namespace Tirro.Browser;

using Orvo.Core;

/// <summary>Stands for short addresses that stay the same. A document tells where each of them leads at
/// present.</summary>
public sealed class WrappedUrlRouter : RouterComponent
{
    private Promise<JsonNode>? _nodes;

    public required IAssetProvider Assets { get; init; }

    /// <summary>Leads on to the real address.</summary>
    public required IRouter OnUnwrapRouter { get; init; }

    /// <summary>Adds to a short address what whoever opened it has left out, by what it stands for.</summary>
    public Func<string, JsonNode, string> Completed { get; init; } = static (uri, _) => uri;

    /// <summary>Has the "link" of each short address below its name.</summary>
    public string JsonPath { get; init; } = "activity_nodes.json";

    public override string Canonicalize(string uri) => uri;

    /// <summary>The document is fetched once, or again if it did not come. An address that stands for nothing would
    /// lead here again and again.</summary>
    public override Promise Route(string uri, string? path)
    {
        if (_nodes is null || _nodes.Error is not null)
            _nodes = PerformFetch(JsonPath);
        var place = RouterSingleton.CurrentLocation;
        return _nodes.Then(nodes =>
        {
            // Whoever has gone elsewhere while the document came stays there.
            if (RouterSingleton.CurrentLocation != place)
                return new Promise();
            var whole = Completed(uri, nodes[NameOf(uri)]);
            return UnwrapUrl(nodes, whole) is var link && link != whole
                ? OnUnwrapRouter.Route(link, null)
                : Promise.Rejected(new RouteNotFoundException($"{uri} stands for no other address"));
        });
    }

    /// <summary>What the short address asks for comes behind what its link asks for itself.</summary>
    internal static string UnwrapUrl(JsonNode nodes, string wrappedUrl)
    {
        var name = NameOf(wrappedUrl);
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

    private static string NameOf(string wrappedUrl) => wrappedUrl.Split('?')[0].TrimEnd('/');
}
