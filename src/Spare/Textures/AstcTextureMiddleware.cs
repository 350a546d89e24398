using Spare;

namespace Orvo.Remoting.Storage;

/// <summary>The block sizes of ASTC, a compressed format that graphics hardware reads directly. With larger blocks,
/// textures take less memory but lose detail.</summary>
public enum Blocksize
{
    // Only the names of the members are used, not their numbers.
    _4x4 = 48,
    _5x5,
    _6x6,
    _8x8,
    _10x10,
    _12x12,
}

/// <summary>How the URL of a picture is passed to the encoding service.</summary>
[Flags]
public enum UrlMode
{
    /// <summary>The requested path.</summary>
    LocalPath = 0,

    /// <summary>The path of the full URL, without the host.</summary>
    ResolvedPath = 1,
    AbsoluteUrl = 3,

    /// <summary>URL-encoded. This flag is combined with one of the other modes.</summary>
    UrlEncoded = 4,
}

/// <summary>Provides pictures as ASTC textures, which an encoding service creates, if the graphics hardware supports
/// them. Everything else comes unchanged from the source.</summary>
public sealed class AstcTextureMiddleware : AssetProviderObject
{
    private IAssetProvider? _provider;

    public required AssetProviderObject AssetSource { get; init; }

    /// <summary>The source of ASTC textures, if it isn't the normal one.</summary>
    public AssetProviderObject? OverrideAssetSourceForKtx { get; init; }

    /// <summary>The path of the encoding service, with {0} for the picture and {1} for the block size.</summary>
    public string KtxEncoderUrl { get; init; } = "ktx?p={0}&block={1}";

    public UrlMode UrlMode { get; init; }

    public Blocksize Blocksize { get; init; } = Blocksize._6x6;

    public bool EnableForStaging { get; init; }

    public override IAssetProvider Provider => _provider ??= Initialize();

    /// <summary>Creates the provider, which loads ASTC textures only if the graphics hardware can read them. Hardware
    /// that reads one block size reads all.</summary>
    private IAssetProvider Initialize() => Stage.GetState<AstcTextures>().Supports(Blocksize._6x6.Side())
        ? new TextureKtxInterceptor(
            AssetSource, (OverrideAssetSourceForKtx ?? AssetSource).Provider, KtxEncoderUrl, Blocksize, UrlMode,
            EnableForStaging)
        : AssetSource;
}
