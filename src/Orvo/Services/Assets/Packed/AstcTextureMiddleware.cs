namespace Orvo.Remoting.Storage;

/// The sides of the blocks that a picture is packed in.
public enum Blocksize
{
    _4x4 = 48,
    _5x5,
    _6x6,
    _8x8,
    _10x10,
    _12x12,
}

/// How a picture is named to the service that packs it.
[Flags]
public enum UrlMode
{
    /// As it was asked for.
    LocalPath = 0,

    /// As its address has it, without the host.
    ResolvedPath = 1,
    AbsoluteUrl = 3,

    /// Together with one of the others.
    UrlEncoded = 4,
}

/// Asks for pictures packed as graphics hardware reads them, where there is such hardware. All else, and every picture
/// that can't be had so, comes from the source as ever.
public sealed class AstcTextureMiddleware : AssetProviderObject
{
    private IAssetProvider? _provider;

    public required AssetProviderObject AssetSource { get; init; }

    /// Where packed pictures come from, if not from the source.
    public AssetProviderObject? OverrideAssetSourceForKtx { get; init; }

    /// {0} is the picture, {1} the size of the blocks.
    public string KtxEncoderUrl { get; init; } = "ktx?p={0}&block={1}";

    public UrlMode UrlMode { get; init; }

    public Blocksize Blocksize { get; init; } = Blocksize._6x6;

    public bool EnableForStaging { get; init; }

    public override IAssetProvider Provider => _provider ??= Initialize();

    /// Whoever reads one size reads them all.
    private IAssetProvider Initialize() => Stage.Of<BlockTextures>().Supports(Blocksize._6x6.Side())
        ? new TextureKtxInterceptor(
            AssetSource, (OverrideAssetSourceForKtx ?? AssetSource).Provider, KtxEncoderUrl, Blocksize, UrlMode,
            EnableForStaging)
        : AssetSource;
}
