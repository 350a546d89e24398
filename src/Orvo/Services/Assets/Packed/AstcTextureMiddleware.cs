namespace Orvo.Remoting.Storage;

/// <summary>The sides of the blocks that a picture is packed in.</summary>
public enum Blocksize
{
    _4x4 = 48,
    _5x5,
    _6x6,
    _8x8,
    _10x10,
    _12x12,
}

/// <summary>How a picture is named to the service that packs it.</summary>
[Flags]
public enum UrlMode
{
    /// <summary>As it was asked for.</summary>
    LocalPath = 0,

    /// <summary>As its address has it, without the host.</summary>
    ResolvedPath = 1,
    AbsoluteUrl = 3,

    /// <summary>Together with one of the others.</summary>
    UrlEncoded = 4,
}

/// <summary>Asks for pictures packed as graphics hardware reads them, where there is such hardware. All else, and every
/// picture that can't be had so, comes from the source as ever.</summary>
public sealed class AstcTextureMiddleware : AssetProviderObject
{
    private IAssetProvider? _provider;

    public required AssetProviderObject AssetSource { get; init; }

    /// <summary>Where packed pictures come from, if not from the source.</summary>
    public AssetProviderObject? OverrideAssetSourceForKtx { get; init; }

    /// <summary>{0} is the picture, {1} the size of the blocks.</summary>
    public string KtxEncoderUrl { get; init; } = "ktx?p={0}&block={1}";

    public UrlMode UrlMode { get; init; }

    public Blocksize Blocksize { get; init; } = Blocksize._6x6;

    public bool EnableForStaging { get; init; }

    public override IAssetProvider Provider => _provider ??= Initialize();

    /// <summary>Whoever reads one size reads them all.</summary>
    private IAssetProvider Initialize() => Stage.GetState<AstcTextures>().Supports(Blocksize._6x6.Side())
        ? new TextureKtxInterceptor(
            AssetSource, (OverrideAssetSourceForKtx ?? AssetSource).Provider, KtxEncoderUrl, Blocksize, UrlMode,
            EnableForStaging)
        : AssetSource;
}
