using System.Buffers.Binary;
using Spare;

namespace Orvo.Remoting.Storage;

/// <summary>An ASTC picture from a KTX 1.1 file, either in full size only, or with all mipmap levels, each half as
/// large as the one before. The file can be untrusted, so all sizes in it are checked against its length.</summary>
internal sealed record KtxFile(int Width, int Height, IReadOnlyList<ReadOnlyMemory<byte>> Levels)
{
    private const int HeaderBytes = 64;

    /// <summary>The largest width and height, in pixels, that graphics hardware accepts.</summary>
    private const uint MaxSide = 16384;

    private static ReadOnlySpan<byte> Ktx1MagicBytes =>
        [0xAB, 0x4B, 0x54, 0x58, 0x20, 0x31, 0x31, 0xBB, 0x0D, 0x0A, 0x1A, 0x0A];

    /// <summary>Reads a file whose blocks have this side length in pixels.</summary>
    public static KtxFile Read(byte[] data, int blockSide)
    {
        if (!data.AsSpan().StartsWith(Ktx1MagicBytes))
            throw new InvalidDataException("Data is not a KTX1 texture");
        if (data.Length < HeaderBytes)
            throw new InvalidDataException("The KTX1 texture ends within its header.");
        // The header has the width at 36, the height at 40, the number of levels at 56, and at 60 the length of the
        // further data between it and the first level.
        var width = ReadNumber(data, 36);
        var height = ReadNumber(data, 40);
        if (width is 0 or > MaxSide || height is 0 or > MaxSide)
            throw new InvalidDataException($"A texture can't have {width} × {height} pixels.");
        // If there are several levels, the last one has a single pixel.
        var count = ReadNumber(data, 56) > 1 ? BitOperations.Log2(Math.Max(width, height)) + 1 : 1;
        return new((int)width, (int)height, ReadLevels(data, (int)width, (int)height, blockSide, count));
    }

    /// <summary>Reads the levels. Before each one stands its length in bytes.</summary>
    private static List<ReadOnlyMemory<byte>> ReadLevels(byte[] data, int width, int height, int blockSide, int count)
    {
        List<ReadOnlyMemory<byte>> levels = [];
        var offset = HeaderBytes + (long)ReadNumber(data, 60);
        for (var level = 0; level < count; level++)
        {
            var length = AstcTextures.GetDataSize(Math.Max(1, width >> level), Math.Max(1, height >> level), blockSide);
            if (offset + sizeof(uint) + length > data.Length || ReadNumber(data, (int)offset) != length)
                throw new InvalidDataException($"Level {level} of the KTX1 texture is not whole.");
            levels.Add(data.AsMemory((int)offset + sizeof(uint), (int)length));
            offset += sizeof(uint) + length;
        }

        return levels;
    }

    private static uint ReadNumber(byte[] data, int offset) =>
        BinaryPrimitives.ReadUInt32LittleEndian(data.AsSpan(offset));
}
