using System.Globalization;
using System.Net;
using Modules.Init;
using Orvo.Core.Extensions.Promise;
using Spare;

namespace Orvo.Remoting.Storage;

/// <summary>Loads textures as ASTC from an encoding service. Everything else, and textures for which that fails, comes
/// from the normal source.</summary>
/// <param name="chain">The normal source.</param>
/// <param name="ktxChain">The source through which the encoding service is requested.</param>
/// <param name="encoderUrl">The service's path, with {0} for the picture and {1} for the block size.</param>
public sealed class TextureKtxInterceptor(
    IAssetProvider chain, IAssetProvider ktxChain, string encoderUrl, Blocksize blocksize, UrlMode urlMode,
    bool enableInStaging) : IAssetProvider
{
    public Promise<byte[]> Bytes(string path) => chain.Bytes(path);

    public Promise<Stream> StreamBytes(string path, string? etag = null) => chain.StreamBytes(path, etag);

    public Promise<Texture> Texture(string path) => TextureAsync(path).PromiseOnMainThread();

    public Promise<Sprite> Sprite(string path) =>
        Texture(path).Then(texture => new Sprite(texture) { Name = path, Pivot = Vector2.Zero });

    public Promise<string> Text(string path) => chain.Text(path);

    public Promise<JsonNode> Json(string path) => chain.Json(path);

    public Promise<Uri> Url(string path) => chain.Url(path);

    public async Task<Texture> TextureAsync(string path)
    {
        if (!enableInStaging && (await ServiceManager.GetAsync<IStagingConfiguration>()).IsStagingBuild)
            return await chain.Texture(path);
        try
        {
            var request = string.Format(
                CultureInfo.InvariantCulture, encoderUrl, await GetPictureName(path), blocksize.Text());
            var texture = LoadKtx(await ktxChain.Bytes(request));
            texture.Name = path;
            texture.IsDownloaded = true;
            return texture;
        }
        catch (Exception)
        {
            // The caller gets the same picture, only not as ASTC.
            return await chain.Texture(path);
        }
    }

    public Texture LoadKtx(byte[] data)
    {
        var blockSide = blocksize.Side();
        var file = KtxFile.Read(data, blockSide);
        return Stage.GetState<AstcTextures>().Create(file.Width, file.Height, blockSide, file.Levels);
    }

    private async Task<string> GetPictureName(string path)
    {
        var name = (urlMode & ~UrlMode.UrlEncoded) switch
        {
            UrlMode.LocalPath => path,
            UrlMode.ResolvedPath => (await chain.Url(path)).AbsolutePath,
            UrlMode.AbsoluteUrl => (await chain.Url(path)).AbsoluteUri,
            _ => throw new ArgumentOutOfRangeException(nameof(path), urlMode, "Pictures have no such name."),
        };
        return urlMode.HasFlag(UrlMode.UrlEncoded) ? WebUtility.UrlEncode(name) : name;
    }
}
