namespace Orvo.Remoting.Storage;

/// <summary>Content by relative path.</summary>
public interface IAssetProvider
{
    Promise<byte[]> Bytes(string path);

    /// <summary>The entity tag is that of a copy which the caller has already.</summary>
    Promise<Stream> StreamBytes(string path, string? etag = null);

    Promise<Texture> Texture(string path);

    Promise<Sprite> Sprite(string path);

    Promise<string> Text(string path);

    Promise<JsonNode> Json(string path);

    /// <summary>Where the path leads.</summary>
    Promise<Uri> Url(string path);
}

public interface IAssetProviderObjectDelegate
{
    IAssetProvider Provider { get; }
}

/// <summary>Lets the configuration decide which provider serves which content.</summary>
public abstract class AssetProviderObject : IAssetProvider, IAssetProviderObjectDelegate
{
    public abstract IAssetProvider Provider { get; }

    public virtual Promise<byte[]> Bytes(string path) => Provider.Bytes(path);

    public virtual Promise<Stream> StreamBytes(string path, string? etag = null) => Provider.StreamBytes(path, etag);

    public virtual Promise<Texture> Texture(string path) => Provider.Texture(path);

    public virtual Promise<Sprite> Sprite(string path) => Provider.Sprite(path);

    public virtual Promise<string> Text(string path) => Provider.Text(path);

    public virtual Promise<Uri> Url(string path) => Provider.Url(path);

    public virtual Promise<JsonNode> Json(string path) => Provider.Json(path);
}
