namespace Engine;

/// <summary>Textures out of packed blocks of 16 bytes, each for a square of pixels.</summary>
public sealed class AstcTextures
{
    private const int BlockBytes = 16;

    /// <summary>Only graphics hardware gains from them. The processor, which draws here, has to unpack them
    /// first.</summary>
    public bool IsOn { get; set; }

    public bool Supports(int side) => IsOn && AstcDecoder.Reads(side);

    /// <summary>What a picture takes.</summary>
    public static long BytesOf(int width, int height, int side) =>
        (long)((width + side - 1) / side) * ((height + side - 1) / side) * BlockBytes;

    /// <summary>One that is only shown. Each further level is half as large as the one before.</summary>
    public Texture Create(int width, int height, int side, IReadOnlyList<ReadOnlyMemory<byte>> levels)
    {
        if (!Supports(side))
            throw new NotSupportedException($"Nothing here reads blocks of {side} × {side} pixels.");
        Texture texture = new(width, height, levels.Count);
        for (var level = 0; level < levels.Count; level++)
        {
            var (across, down) = (Math.Max(1, width >> level), Math.Max(1, height >> level));
            texture.SetPixels(AstcDecoder.Read(levels[level].Span, across, down, side), level);
        }

        texture.Seal();
        return texture;
    }
}
