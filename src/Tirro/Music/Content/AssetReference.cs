using Orvo.Remoting.Storage;

namespace Modules.Content.Music;

/// <summary>A reference to a file of content, such as a text or a picture, from any source. It is loaded when one of
/// the methods is called.</summary>
public interface IAssetReference
{
    Promise<byte[]> Bytes();

    Promise<string> Text();

    Promise<Sprite> Sprite();

    Promise<Texture> Texture();

    Promise<Uri> Url();
}

/// <summary>A reference to a file by the provider that loads it, and its path there.</summary>
public readonly record struct AssetReference(IAssetProvider provider, string path) : IAssetReference
{
    public Promise<byte[]> Bytes() => provider.Bytes(path);

    public Promise<string> Text() => provider.Text(path);

    public Promise<Sprite> Sprite() => provider.Sprite(path);

    public Promise<Texture> Texture() => provider.Texture(path);

    public Promise<Uri> Url() => provider.Url(path);
}
