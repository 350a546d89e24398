using System.Buffers.Binary;

namespace Engine;

/// <summary>Decodes ASTC pictures in software. Each block has one to four partitions with two colours each, its
/// endpoints, and for each pixel a weight between them.</summary>
internal static class AstcDecoder
{
    private const int BlockBytes = 16;
    private const int BlockBits = 128;
    private const int MaxColourValues = 18;

    /// <summary>The index of the smallest range for colour values.</summary>
    private const int FirstColourRange = 4;

    /// <summary>The colour of invalid blocks.</summary>
    private static readonly Colour32 ErrorColour = new(255, 0, 255);

    public static bool Reads(int side) => side is 4 or 5 or 6 or 8 or 10 or 12;

    /// <summary>Decodes a picture. The rows are from bottom to top.</summary>
    public static Colour32[] Read(ReadOnlySpan<byte> blocks, int width, int height, int side)
    {
        var pixels = new Colour32[width * height];
        var block = new Colour32[side * side];
        for (var top = 0; top < height; top += side)
        {
            for (var left = 0; left < width; left += side)
            {
                ReadBlock(BinaryPrimitives.ReadUInt128LittleEndian(blocks), side, block);
                blocks = blocks[BlockBytes..];
                for (var y = 0; y < Math.Min(side, height - top); y++)
                {
                    block.AsSpan(y * side, Math.Min(side, width - left))
                        .CopyTo(pixels.AsSpan((top + y) * width + left));
                }
            }
        }

        return pixels;
    }

    private static void ReadBlock(UInt128 block, int side, Colour32[] pixels)
    {
        if (Bits(block, 0, 9) == 0x1FC)
        {
            // A block of one colour. HDR colours aren't supported.
            Array.Fill(pixels, Bits(block, 9, 3) != 6 ? ErrorColour : new(
                (byte)Bits(block, 72, 8), (byte)Bits(block, 88, 8),
                (byte)Bits(block, 104, 8), (byte)Bits(block, 120, 8)));
            return;
        }

        var parts = Bits(block, 11, 2) + 1;
        if (BlockGrid.Read(Bits(block, 0, 11), side) is not { } grid || grid.HasTwoPlanes && parts == 4
            || ReadColours(block, parts, grid, out var lonely) is not { } colours)
        {
            Array.Fill(pixels, ErrorColour);
            return;
        }

        BlockPartition partition = new(parts > 1 ? Bits(block, 13, 10) : 0, parts, side);
        // The weights are stored from the other end of the block, in reverse bit order.
        var weights = Array.ConvertAll(
            grid.Range.Read(Reverse(block), grid.Count), value => BlockValues.WeightOf(value, grid.Range));
        for (var y = 0; y < side; y++)
        {
            for (var x = 0; x < side; x++)
            {
                var (from, to) = colours[partition[x, y]];
                var weight = grid.At(weights, 0, x, y, side);
                var other = grid.HasTwoPlanes ? grid.At(weights, 1, x, y, side) : weight;
                pixels[y * side + x] = new(Mix(0), Mix(1), Mix(2), Mix(3));

                byte Mix(int part)
                {
                    var share = part == lonely ? other : weight;
                    return (byte)((from[part] * 257 * (64 - share) + to[part] * 257 * share + 32 >> 6) >> 8);
                }
            }
        }
    }

    /// <summary>Returns the endpoints of all partitions of a block, or null if they are invalid.</summary>
    /// <param name="lonely">The colour channel to which the second layer of weights applies.</param>
    private static BlockColours[]? ReadColours(UInt128 block, int parts, BlockGrid grid, out int lonely)
    {
        var end = BlockBits - grid.Length;
        var ways = ReadEndpointModes(block, parts, ref end);
        if (grid.HasTwoPlanes)
            end -= 2;
        lonely = grid.HasTwoPlanes ? Bits(block, end, 2) : 0;
        var begin = parts == 1 ? 17 : 29;
        var count = ways.Sum(CountOf);
        var range = Array.FindLastIndex(IntegerSequence.All, known => known.LengthOf(count) <= end - begin);
        if (count > MaxColourValues || range < FirstColourRange)
            return null;
        var sequence = IntegerSequence.All[range];
        var values = Array.ConvertAll(
            sequence.Read(block >> begin, count), value => BlockValues.ColourOf(value, sequence));
        var colours = new BlockColours[parts];
        for (int part = 0, at = 0; part < parts; at += CountOf(ways[part++]))
        {
            if (BlockColours.Read(ways[part], values.AsSpan(at)) is not { } pair)
                return null;
            colours[part] = pair;
        }

        return colours;

        static int CountOf(int mode) => (mode / 4 + 1) * 2;
    }

    /// <summary>Reads the endpoint mode of each partition: the format of its colours. If they differ, some of their
    /// bits are right before the weights.</summary>
    private static int[] ReadEndpointModes(UInt128 block, int parts, ref int end)
    {
        if (parts == 1)
            return [Bits(block, 13, 4)];
        var common = Bits(block, 23, 2);
        var told = Bits(block, 25, 4);
        var ways = new int[parts];
        if (common == 0)
        {
            Array.Fill(ways, told);
            return ways;
        }

        var more = 3 * parts - 4;
        end -= more;
        told |= Bits(block, end, more) << 4;
        for (var part = 0; part < parts; part++)
            ways[part] = (common - 1 + (told >> part & 1)) * 4 + (told >> parts + 2 * part & 3);
        return ways;
    }

    private static int Bits(UInt128 block, int begin, int count) => (int)(uint)(block >> begin) & (1 << count) - 1;

    private static UInt128 Reverse(UInt128 block)
    {
        UInt128 reversed = 0;
        for (var i = 0; i < BlockBits; i++)
            reversed |= (block >> i & 1) << BlockBits - 1 - i;
        return reversed;
    }
}
