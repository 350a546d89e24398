namespace Orvo.Remoting.Storage;

/// <summary>Provides content by its relative path.</summary>
public interface IAssetProvider
{
    Promise<byte[]> Bytes(string path);

    /// <summary>Opens the content for reading.</summary>
    /// <param name="etag">The entity tag of the caller's copy, or null. If the copy is still valid, the promise rejects
    /// with a <see cref="NetworkResourceNotModifiedException"/>.</param>
    Promise<Stream> StreamBytes(string path, string? etag = null);

    Promise<Texture> Texture(string path);

    Promise<Sprite> Sprite(string path);

    Promise<string> Text(string path);

    Promise<JsonNode> Json(string path);

    /// <summary>Returns the full URL of a path.</summary>
    Promise<Uri> Url(string path);
}

/// <summary>An object that passes requests for content on to another provider.</summary>
public interface IAssetProviderObjectDelegate
{
    IAssetProvider Provider { get; }
}

/// <summary>The base of providers that the app's configuration puts together. Passes all requests on to
/// <see cref="Provider"/>, unless a method is overridden.</summary>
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
