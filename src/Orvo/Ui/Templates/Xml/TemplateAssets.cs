using System.Xml;
using Orvo.Remoting;
using Promise = Orvo.Core.Promise;

namespace Orvo.Templating;

/// <summary>The pictures of a template. All templates share them; one that failed to load isn't tried again.</summary>
internal sealed class TemplateAssets(XmlElement assets, string? baseUrl)
{
    private static readonly string[] UrlStarts = ["#", "gs://", "http://", "https://", "data:"];

    private readonly Dictionary<string, object> _loaded = [];
    private readonly List<Promise> _loads = [];

    /// <summary>The requests for assets so far.</summary>
    public IReadOnlyList<Promise> Loads => _loads;

    private static AssetCache RemoteAssetCache => Stage.GetState<AssetCache>();

    public static bool IsUrlString(string text) =>
        Array.Exists(UrlStarts, start => text.StartsWith(start, StringComparison.Ordinal));

    /// <summary>Returns the asset, or null until it is loaded.</summary>
    public object? Find(string text) => _loaded.GetValueOrDefault(FullAddress(RedirectAnchorUri(text)));

    public Promise Load(Type? kind, string text) => Fetch(kind, RedirectAnchorUri(text)).Then(static _ => { });

    private string FullAddress(string address) => IsUrlString(address) ? address : baseUrl + address;

    /// <summary>Loads an asset once. The first caller decides its type.</summary>
    public static Promise<object> FromCache(Type? kind, string address)
    {
        if (!RemoteAssetCache.TryGetValue(address, out var load))
            RemoteAssetCache[address] = load = DeserializeRemoteAsset(kind, address);
        return load;
    }

    private Promise<object> Fetch(Type? kind, string address)
    {
        var full = FullAddress(address);
        var load = FromCache(kind, full).Then(made =>
        {
            _loaded.TryAdd(full, made);
            return made;
        });
        _loads.Add(load.Then(static _ => { }));
        return load;
    }

    /// <summary>Returns the address. For an inline picture, that is its data.</summary>
    private string RedirectAnchorUri(string address)
    {
        if (!address.StartsWith('#'))
            return address;
        var asset = assets.ChildNodes.OfType<XmlElement>()
            .FirstOrDefault(e => e.Name == "asset" && e.GetAttribute("id") == address[1..])
            ?? throw new KeyNotFoundException($"Could not find local asset description element with id {address}");
        if (asset.HasAttribute("uri"))
            return asset.GetAttribute("uri");
        if (!asset.HasAttribute("encoding"))
        {
            throw new InvalidDataException(
                $"Asset element {address} does not contain either an 'uri' reference or 'encoding' for inline data.");
        }

        var encoding = asset.GetAttribute("encoding");
        var data = asset.InnerText.Trim();
        return $"data:{encoding},{(encoding.Contains(";base64") ? data : Uri.EscapeDataString(data))}";
    }

    private static Promise<object> DeserializeRemoteAsset(Type? kind, string address)
    {
        if (kind == typeof(Sprite))
        {
            return IsDescription(address)
                ? NetworkResource.DownloadJson(address).Then(d => SpriteFrom(d, address))
                : NetworkResource.DownloadBytes(address).Then(
                    file => (object)new Sprite(Decode(file, address)) { Name = address });
        }

        if (kind == typeof(Texture))
        {
            return NetworkResource.DownloadJson(address)
                .Then(static description => NetworkResource.DownloadBytes(description["bitmap"].AsText))
                .Then(file => (object)Decode(file, address));
        }

        return Promise<object>.Rejected(new NotSupportedException(
            $"Deserialization of remote asset type {kind?.Name} is not implemented. ({address})"));
    }

    private static bool IsDescription(string address) =>
        address.StartsWith("data:application/json", StringComparison.Ordinal)
        || address.EndsWith(".sprite", StringComparison.Ordinal);

    private static Texture Decode(byte[] file, string name)
    {
        var texture = Texture.Decode(file);
        texture.Name = name;
        return texture;
    }

    private static Promise<object> SpriteFrom(JsonNode description, string address)
    {
        var source = description["texture"];
        return NetworkResource.DownloadBytes(source["bitmap"].AsText).Then(file =>
        {
            using var decoded = new TemporaryTexture(Texture.Decode(file));
            var width = decoded.Texture.Width;
            var height = decoded.Texture.Height;
            Texture texture = new(width, height)
            {
                Wrap = WrapOf(source["wrapU"]), IsSmooth = IsSmooth(source["filter"]), Name = address,
            };
            var pixels = decoded.Texture.GetPixels();
            if (source["alphaFromGrayscale"].Exists)
            {
                for (var i = 0; i < pixels.Length; i++)
                    pixels[i] = pixels[i] with { A = (byte)((pixels[i].R + pixels[i].G + pixels[i].B) / 3) };
            }

            texture.SetPixels(pixels);
            texture.Seal();
            var part = TemplateValues.Read<Region>(description["textureRect"].AsText);
            var pivot = ReadOrDefault<Vector2>(description["pivot"]);
            var border = ReadOrDefault<Vector4>(description["border"]);
            Region area = new(part.X * width, part.Y * height, part.Width * width, part.Height * height);
            return (object)new Sprite(texture, area)
            {
                Name = address, Pivot = new Vector2(part.X, part.Y) + pivot,
                Border = new(border.X * width, border.W * height, border.Z * width, border.Y * height),
                Density = description["pixelsPerUnit"].Exists ? description["pixelsPerUnit"].AsFloat : 100,
            };
        });
    }

    private static T ReadOrDefault<T>(JsonNode text) where T : struct =>
        text.Exists ? TemplateValues.Read<T>(text.AsText) : default;

    private static TextureWrap WrapOf(JsonNode mode) => (mode.Exists ? mode.AsText : "Repeat") switch
    {
        "Repeat" => TextureWrap.Repeat,
        "Clamp" => TextureWrap.Clamp,
        "Mirror" or "MirrorOnce" => TextureWrap.Mirror,
        var other => throw new InvalidDataException($"Textures don't wrap as \"{other}\"."),
    };

    private static bool IsSmooth(JsonNode mode) => (mode.Exists ? mode.AsText : "Point") switch
    {
        "Point" => false,
        "Bilinear" or "Trilinear" => true,
        var other => throw new InvalidDataException($"Textures have no filter \"{other}\"."),
    };

    /// <summary>The requests of all templates by their address.</summary>
    private sealed class AssetCache : Dictionary<string, Promise<object>>;

    /// <summary>Destroys a texture at the end of a block.</summary>
    private readonly record struct TemporaryTexture(Texture Texture) : IDisposable
    {
        public void Dispose() => Texture.Destroy();
    }
}
