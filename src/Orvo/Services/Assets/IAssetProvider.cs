namespace Orvo.Remoting.Storage;

/// <summary>Provides content by its relative path.</summary>
public interface IAssetProvider
{
    Promise<byte[]> Bytes(string path);

    /// <summary>Opens the content. The entity tag is that of the caller's copy, if there is one.</summary>
    Promise<Stream> StreamBytes(string path, string? etag = null);

    Promise<Texture> Texture(string path);

    Promise<Sprite> Sprite(string path);

    Promise<string> Text(string path);

    Promise<JsonNode> Json(string path);

    /// <summary>Returns the full address of a path.</summary>
    Promise<Uri> Url(string path);
}

/// <summary>Passes all requests on to another provider.</summary>
public interface IAssetProviderObjectDelegate
{
    IAssetProvider Provider { get; }
}

/// <summary>A provider that the configuration can choose.</summary>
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
