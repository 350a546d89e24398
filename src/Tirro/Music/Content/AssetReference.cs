using Orvo.Remoting.Storage;

namespace Modules.Content.Music;

/// <summary>A reference to a document from any source.</summary>
public interface IAssetReference
{
    Promise<byte[]> Bytes();

    Promise<string> Text();

    Promise<Sprite> Sprite();

    Promise<Texture> Texture();

    Promise<Uri> Url();
}

/// <summary>A reference to a document by its provider and its path there.</summary>
public readonly record struct AssetReference(IAssetProvider provider, string path) : IAssetReference
{
    public Promise<byte[]> Bytes() => provider.Bytes(path);

    public Promise<string> Text() => provider.Text(path);

    public Promise<Sprite> Sprite() => provider.Sprite(path);

    public Promise<Texture> Texture() => provider.Texture(path);

    public Promise<Uri> Url() => provider.Url(path);
}
