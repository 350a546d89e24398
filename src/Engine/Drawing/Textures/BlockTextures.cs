namespace Engine;

/// Reads pixels that are packed in blocks of 16 bytes, each for a square with sides of so many pixels.
public interface IBlockReader
{
    bool Reads(int side);

    /// Row by row from the bottom.
    Colour32[] Read(ReadOnlySpan<byte> blocks, int width, int height, int side);
}

/// Textures out of packed blocks, for graphics that show them as they are. The processor, which draws here, does not,
/// so there is no reader unless a machine brings one.
public sealed class BlockTextures
{
    private const int BlockBytes = 16;

    public IBlockReader? Reader { get; set; }

    public bool Supports(int side) => Reader?.Reads(side) ?? false;

    /// What a picture takes.
    public static long BytesOf(int width, int height, int side) =>
        (long)((width + side - 1) / side) * ((height + side - 1) / side) * BlockBytes;

    /// One that is only shown. Each further level is half as large as the one before.
    public Texture Create(int width, int height, int side, IReadOnlyList<ReadOnlyMemory<byte>> levels)
    {
        if (Reader is not { } reader || !reader.Reads(side))
            throw new NotSupportedException($"Nothing here reads blocks of {side} × {side} pixels.");
        Texture texture = new(width, height, levels.Count);
        for (var level = 0; level < levels.Count; level++)
        {
            var (across, down) = (Math.Max(1, width >> level), Math.Max(1, height >> level));
            texture.SetPixels(reader.Read(levels[level].Span, across, down, side), level);
        }

        texture.Seal();
        return texture;
    }
}
