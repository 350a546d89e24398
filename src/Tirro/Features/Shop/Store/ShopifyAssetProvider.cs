using System.Text;
using Orvo.Core.Extensions.Promise;
using Orvo.Remoting;
using Orvo.Remoting.Storage;
using Tirro.Shell;

namespace Tirro.Shopify;

using ParsedUrl = Orvo.UI.Url;

/// <summary>A page of the store: its path, the file with its query, and the template that turns the answer into a
/// page.</summary>
public readonly record struct ShopifyQuery(string Id, string QueryUrl, string TemplateUrl);

/// <summary>Builds the pages of the store from live answers of the shop. All other assets come from the packaged
/// ones.</summary>
public sealed class ShopifyAssetProvider : AssetProviderObject
{
    private const string TokenHeader = "X-Shopify-Storefront-Access-Token";
    private const string BaseParameter = "shop_base";

    private readonly HashSet<string> _storeFileUrls = [];

    /// <summary>The store's pictures by their URLs, since cards are built anew with each change of the window's
    /// width.</summary>
    private readonly Dictionary<string, Promise<Sprite>> _pictures = [];
    private string _lastLoggedAnswer = "";

    public required string StorefrontApiUrl { get; init; }

    /// <summary>The public token for reading the store.</summary>
    public string StorefrontApiToken { get; init; } = "";

    /// <summary>The URL of the store's website.</summary>
    public required string ShopBaseUrl { get; init; }

    public required IReadOnlyList<ShopifyQuery> Queries { get; init; }

    public required AssetProviderObject StaticAssets { get; init; }

    /// <summary>Downloads the store's own files, such as pictures, by their whole URL.</summary>
    public required AssetProviderObject ShopifyAssets { get; init; }

    public override IAssetProvider Provider => StaticAssets;

    public IAssetProvider HttpProvider => ShopifyAssets;

    public override Promise<JsonNode> Json(string path) =>
        _storeFileUrls.Contains(path) ? HttpProvider.Json(path)
        : IsShopifyUrl(path) ? QueryShopify(path)
        : Provider.Json(path);

    public override Promise<string> Text(string path) =>
        _storeFileUrls.Contains(path) ? HttpProvider.Text(path)
        : IsShopifyUrl(path) ? QueryShopify(path).Then(static page => page.ToJson())
        : Provider.Text(path);

    public override Promise<byte[]> Bytes(string path) =>
        _storeFileUrls.Contains(path) ? HttpProvider.Bytes(path)
        : IsShopifyUrl(path) ? QueryShopify(path).Then(static page => Encoding.UTF8.GetBytes(page.ToJson()))
        : Provider.Bytes(path);

    public override Promise<Sprite> Sprite(string path)
    {
        if (!_storeFileUrls.Contains(path))
            return Provider.Sprite(path);
        if (_pictures.TryGetValue(path, out var known) && !known.IsRejected)
            return known;
        PendingLoadCounter.PushSpinner();
        var picture = _pictures[path] = HttpProvider.Sprite(path);
        picture.WhenSettled(PendingLoadCounter.PopSpinner);
        return picture;
    }

    /// <summary>Returns whether a path is a page that is built from the store's answers.</summary>
    public bool IsShopifyUrl(string path) => FindQuery(ParsedUrl.Parse(path)) is not null;

    /// <summary>Allows a URL from the store's answer to be downloaded. Others than HTTPS are refused, since they could
    /// read local files.</summary>
    public void AddShopifyUrl(string url)
    {
        if (Uri.TryCreate(url, UriKind.Absolute, out var uri) && uri.Scheme == Uri.UriSchemeHttps)
            _storeFileUrls.Add(url);
        else if (url.Length > 0)
            Log.Warning($"[Shop] {url} is not downloaded, since it doesn't use HTTPS.");
    }

    /// <summary>Asks the store for the content of a page, and builds the page from the answer.</summary>
    public Promise<JsonNode> QueryShopify(string path) => BuildPage(path).PromiseOnMainThread();

    /// <summary>Sends a GraphQL query to the store, and returns its answer.</summary>
    internal static async Task<JsonNode> Query(string graphQl, string url, string token)
    {
        using HttpRequestMessage request = new(HttpMethod.Post, url)
        {
            Headers = { { "Accept", "application/json" } },
            Content = new StringContent(graphQl, Encoding.UTF8, "application/graphql"),
        };
        request.Headers.TryAddWithoutValidation(TokenHeader, token);
        using var response = await NetworkResource.Http.SendAsync(request);
        var body = await response.Content.ReadAsStringAsync();
        return response.IsSuccessStatusCode
            ? JsonNode.Parse(body)
            : throw new InvalidDataException(response.ReasonPhrase)
            {
                Data = { ["status"] = (int)response.StatusCode, ["body"] = body },
            };
    }

    private ShopifyQuery? FindQuery(ParsedUrl url) =>
        Queries.Where(query => query.Id == url.Path).Select(static query => (ShopifyQuery?)query).FirstOrDefault();

    private async Task<JsonNode> BuildPage(string path)
    {
        var url = ParsedUrl.Parse(path);
        // A link must not lead to another store.
        url.AddOrReplaceQueryParameter(BaseParameter, ShopBaseUrl);
        var page = FindQuery(url) ?? throw new FileNotFoundException($"The store has no page {url.Path}.");
        var template = Json(page.TemplateUrl);
        var text = Text(page.QueryUrl);
        var answer = await Query(StoreQuery.Fill(await text, url), StorefrontApiUrl, StorefrontApiToken);
        LogIfChanged(answer);
        if (answer.Has("errors"))
            throw new InvalidDataException(answer["errors"].ToJson());
        return new StoreTemplate(answer["data"], AddShopifyUrl).Apply(await template);
    }

    /// <summary>Logs an answer only if it differs from the last one, because open pages ask again and again.</summary>
    private void LogIfChanged(JsonNode answer)
    {
        var text = answer.ToJson(indented: true);
        if (text != _lastLoggedAnswer)
            Log.Message("[Shop] " + text);
        _lastLoggedAnswer = text;
    }
}
