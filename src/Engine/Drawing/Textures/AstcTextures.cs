namespace Engine;

/// <summary>Creates textures from ASTC data: blocks of 16 bytes, each for a square of pixels.</summary>
public sealed class AstcTextures
{
    private const int BlockBytes = 16;

    /// <summary>Whether ASTC textures are supported. Off by default: only graphics hardware gains from them, while the
    /// processor, which draws here, has to decode them first.</summary>
    public bool IsOn { get; set; }

    public bool Supports(int side) => IsOn && AstcDecoder.Reads(side);

    /// <summary>Returns the size of a picture's data in bytes.</summary>
    public static long BytesOf(int width, int height, int side) =>
        (long)((width + side - 1) / side) * ((height + side - 1) / side) * BlockBytes;

    /// <summary>Creates a texture whose pixels can't be read. Each further level is half as large as the one
    /// before.</summary>
    public Texture Create(int width, int height, int side, IReadOnlyList<ReadOnlyMemory<byte>> levels)
    {
        if (!Supports(side))
            throw new NotSupportedException($"Nothing here reads blocks of {side} × {side} pixels.");
        Texture texture = new(width, height, levels.Count);
        for (var level = 0; level < levels.Count; level++)
        {
            var across = Math.Max(1, width >> level);
            var down = Math.Max(1, height >> level);
            texture.SetPixels(AstcDecoder.Read(levels[level].Span, across, down, side), level);
        }

        texture.Seal();
        return texture;
    }
}
