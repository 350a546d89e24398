namespace Spare;

/// <summary>Creates textures from ASTC data, a compressed format for graphics hardware: blocks of 16 bytes, each for a
/// square of pixels.</summary>
public sealed class AstcTextures
{
    private const int BlockBytes = 16;

    /// <summary>Whether ASTC textures are supported. Off by default: only graphics hardware gains from them, while the
    /// processor, which draws here, has to decode them first.</summary>
    public bool IsEnabled { get; set; }

    public bool Supports(int blockSize) => IsEnabled && AstcDecoder.SupportsBlockSize(blockSize);

    /// <summary>Returns the size of a picture's data in bytes.</summary>
    public static long GetDataSize(int width, int height, int blockSize) =>
        (long)((width + blockSize - 1) / blockSize) * ((height + blockSize - 1) / blockSize) * BlockBytes;

    /// <summary>Creates a texture whose pixels can't be read. Each further mip level is half as large as the one
    /// before.</summary>
    public Texture Create(int width, int height, int blockSize, IReadOnlyList<ReadOnlyMemory<byte>> levels)
    {
        if (!Supports(blockSize))
            throw new NotSupportedException($"ASTC blocks of {blockSize} × {blockSize} pixels aren't supported.");
        Texture texture = new(width, height, levels.Count);
        for (var level = 0; level < levels.Count; level++)
        {
            var levelWidth = Math.Max(1, width >> level);
            var levelHeight = Math.Max(1, height >> level);
            texture.SetPixels(AstcDecoder.Decode(levels[level].Span, levelWidth, levelHeight, blockSize), level);
        }

        texture.Seal();
        return texture;
    }
}
