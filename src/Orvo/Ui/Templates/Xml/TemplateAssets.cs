/*
 * Loads the pictures that a template declares, and keeps them for lookup by their text. Load
 * replaces an anchor by its URL, completes a relative URL, and asks GetOrRequest, which starts a
 * download only if the shared RequestCache has no promise for that URL. When the download
 * succeeds, the asset goes into this template's _loaded, where Find looks it up under the same
 * full URL. Requests collects the promises, so Load has to be called for the pictures before a
 * caller takes that list to wait for them.
 */
using System.Xml;
using Orvo.Remoting;
using Promise = Orvo.Core.Promise;

namespace Orvo.Templating;

/// <summary>Requests the pictures of a template. All templates share the loaded ones. A picture that has failed isn't
/// tried again.</summary>
internal sealed class TemplateAssets(XmlElement assets, string? baseUrl)
{
    private static readonly string[] UrlStarts = ["#", "gs://", "http://", "https://", "data:"];

    /// <summary>
    /// The keys are full URLs, after anchors are replaced. A picture that is pending or has failed
    /// has no entry.
    /// </summary>
    private readonly Dictionary<string, object> _loaded = [];
    private readonly List<Promise> _requests = [];

    /// <summary>A promise for each of the template's pictures, which resolves when the picture is loaded.</summary>
    public IReadOnlyList<Promise> Requests => _requests;

    private static RequestCache RemoteAssetCache => Stage.GetState<RequestCache>();

    public static bool IsUrlString(string text) =>
        Array.Exists(UrlStarts, start => text.StartsWith(start, StringComparison.Ordinal));

    /// <summary>Returns the asset, or null until it is loaded.</summary>
    public object? Find(string text) => _loaded.GetValueOrDefault(ToFullUrl(RedirectAnchorUri(text)));

    /// <summary>
    /// An anchor without a matching element throws here at once, and doesn't reject the promise.
    /// The promise carries no value; the asset is read with Find.
    /// </summary>
    public Promise Load(Type? kind, string text) => Fetch(kind, RedirectAnchorUri(text)).Then(static _ => { });

    /// <summary>
    /// The two are joined as they stand, without a slash between them: "img/" and "star.png" give
    /// "img/star.png". Without a base URL the text stays as it is.
    /// </summary>
    private string ToFullUrl(string url) => IsUrlString(url) ? url : baseUrl + url;

    /// <summary>Requests an asset, or returns the one that was loaded before, even if that has another type.</summary>
    public static Promise<object> GetOrRequest(Type? kind, string url)
    {
        // The promise is stored while the download still runs, so requests in the meantime share
        // it. The URL alone is the key: the first request's kind decides what later ones get,
        // which matters to callers that cast, such as Hydrate.FetchAsset.
        if (!RemoteAssetCache.TryGetValue(url, out var load))
            RemoteAssetCache[url] = load = DeserializeRemoteAsset(kind, url);
        return load;
    }

    private Promise<object> Fetch(Type? kind, string url)
    {
        var full = ToFullUrl(url);
        var load = GetOrRequest(kind, full).Then(asset =>
        {
            // Two elements can have the same URL, and then this runs twice for one key; Add would
            // throw the second time.
            _loaded.TryAdd(full, asset);
            return asset;
        });
        // This follows the step that fills _loaded, so once the promise resolves, Find returns the
        // asset.
        _requests.Add(load.Then(static _ => { }));
        return load;
    }

    /// <summary>Returns the URL for a reference such as "#star" to an element among the template's assets: the URL in
    /// that element, or a data URL if it contains the picture itself. Returns other URLs unchanged.</summary>
    private string RedirectAnchorUri(string url)
    {
        if (!url.StartsWith('#'))
            return url;
        // For "#star" this is the first element named "asset" with the id "star".
        var asset = assets.ChildNodes.OfType<XmlElement>()
            .FirstOrDefault(e => e.Name == "asset" && e.GetAttribute("id") == url[1..])
            ?? throw new KeyNotFoundException($"Could not find local asset description element with id {url}");
        // A "uri" wins over inline data. If it is an anchor itself, it isn't followed further.
        if (asset.HasAttribute("uri"))
            return asset.GetAttribute("uri");
        if (!asset.HasAttribute("encoding"))
        {
            throw new InvalidDataException(
                $"Asset element {url} does not contain either an 'uri' reference or 'encoding' for inline data.");
        }

        var encoding = asset.GetAttribute("encoding");
        var data = asset.InnerText.Trim();
        // Base64 data is taken as it is, other data is escaped to be valid in a URL: the encoding
        // "application/json" with {"a":1} gives "data:application/json,%7B%22a%22%3A1%7D", which
        // IsSpriteDescription recognises.
        return $"data:{encoding},{(encoding.Contains(";base64") ? data : Uri.EscapeDataString(data))}";
    }

    /// <summary>
    /// The kind has to be exactly Sprite or Texture; others, and null, give a rejected promise. A
    /// sprite's URL leads to a JSON description or directly to an image file, a texture's always to
    /// a description.
    /// </summary>
    private static Promise<object> DeserializeRemoteAsset(Type? kind, string url)
    {
        if (kind == typeof(Sprite))
        {
            return IsSpriteDescription(url)
                ? NetworkResource.DownloadJson(url).Then(d => CreateSprite(d, url))
                : NetworkResource.DownloadBytes(url).Then(
                    file => (object)new Sprite(Decode(file, url)) { Name = url });
        }

        if (kind == typeof(Texture))
        {
            // The "bitmap" is downloaded as written, without the template's base URL.
            return NetworkResource.DownloadJson(url)
                .Then(static description => NetworkResource.DownloadBytes(description["bitmap"].AsText))
                .Then(file => (object)Decode(file, url));
        }

        return Promise<object>.Rejected(new NotSupportedException(
            $"Deserialization of remote asset type {kind?.Name} is not implemented. ({url})"));
    }

    private static bool IsSpriteDescription(string url) =>
        url.StartsWith("data:application/json", StringComparison.Ordinal)
        || url.EndsWith(".sprite", StringComparison.Ordinal);

    private static Texture Decode(byte[] file, string name)
    {
        var texture = Texture.Decode(file);
        texture.Name = name;
        return texture;
    }

    private static Promise<object> CreateSprite(JsonNode description, string url)
    {
        var source = description["texture"];
        return NetworkResource.DownloadBytes(source["bitmap"].AsText).Then(file =>
        {
            // The decoded texture only supplies size and pixels. It is destroyed when this
            // callback ends, even by an exception, so the sprite must use the new texture below.
            using var decoded = new TemporaryTexture(Texture.Decode(file));
            var width = decoded.Texture.Width;
            var height = decoded.Texture.Height;
            Texture texture = new(width, height)
            {
                Wrap = WrapOf(source["wrapU"]), IsSmooth = IsSmooth(source["filter"]), Name = url,
            };
            var pixels = decoded.Texture.GetPixels();
            // The key's presence is enough; its value isn't read. Alpha becomes the mean of the
            // colours, rounded down: 10, 20 and 31 give 20.
            if (source["alphaFromGrayscale"].Exists)
            {
                for (var i = 0; i < pixels.Length; i++)
                    pixels[i] = pixels[i] with { A = (byte)((pixels[i].R + pixels[i].G + pixels[i].B) / 3) };
            }

            texture.SetPixels(pixels);
            texture.Seal();
            // The rectangle is required and in fractions of the texture, as are pivot and border,
            // which may be missing. In a texture of 200 by 100, a part at 0.25, 0.5 with the size
            // 0.5, 0.5 becomes an area at 50, 50 of 100 by 50.
            var part = TemplateValues.Read<Region>(description["textureRect"].AsText);
            var pivot = ReadOrDefault<Vector2>(description["pivot"]);
            var border = ReadOrDefault<Vector4>(description["border"]);
            Region area = new(part.X * width, part.Y * height, part.Width * width, part.Height * height);
            return (object)new Sprite(texture, area)
            {
                // The described pivot counts from the part's corner, but stays in fractions of the
                // whole texture: for a part at 0.25, 0.5, a pivot of 0.1, 0.1 gives 0.35, 0.6.
                Name = url, Pivot = new Vector2(part.X, part.Y) + pivot,
                // In the description the order is left, bottom, right, top.
                Border = new(border.X * width, border.W * height, border.Z * width, border.Y * height),
                PixelsPerUnit = description["pixelsPerUnit"].Exists ? description["pixelsPerUnit"].AsFloat : 100,
            };
        });
    }

    /// <summary>
    /// A missing value becomes zeros, which puts the pivot on the part's corner and leaves no
    /// border.
    /// </summary>
    private static T ReadOrDefault<T>(JsonNode text) where T : struct =>
        text.Exists ? TemplateValues.Read<T>(text.AsText) : default;

    /// <summary>
    /// A missing mode means "Repeat". Names must match exactly, and unknown ones throw.
    /// </summary>
    private static TextureWrap WrapOf(JsonNode mode) => (mode.Exists ? mode.AsText : "Repeat") switch
    {
        "Repeat" => TextureWrap.Repeat,
        "Clamp" => TextureWrap.Clamp,
        "Mirror" or "MirrorOnce" => TextureWrap.Mirror,
        var other => throw new InvalidDataException($"Textures don't wrap as \"{other}\"."),
    };

    /// <summary>
    /// A missing filter means "Point", so such textures aren't smoothed.
    /// </summary>
    private static bool IsSmooth(JsonNode mode) => (mode.Exists ? mode.AsText : "Point") switch
    {
        "Point" => false,
        "Bilinear" or "Trilinear" => true,
        var other => throw new InvalidDataException($"Textures have no filter \"{other}\"."),
    };

    /// <summary>The requests of all templates by their URL.</summary>
    private sealed class RequestCache : Dictionary<string, Promise<object>>;

    /// <summary>Destroys a texture at the end of a block.</summary>
    private readonly record struct TemporaryTexture(Texture Texture) : IDisposable
    {
        /// <summary>
        /// Wrap only a texture that nothing else uses after the block.
        /// </summary>
        public void Dispose() => Texture.Destroy();
    }
}
