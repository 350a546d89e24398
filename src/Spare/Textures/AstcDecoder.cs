using System.Buffers.Binary;

namespace Spare;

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

    public static bool SupportsBlockSize(int blockSize) => blockSize is 4 or 5 or 6 or 8 or 10 or 12;

    /// <summary>Decodes a picture. The rows are from bottom to top.</summary>
    public static Colour32[] Decode(ReadOnlySpan<byte> blocks, int width, int height, int blockSize)
    {
        var pixels = new Colour32[width * height];
        var block = new Colour32[blockSize * blockSize];
        for (var top = 0; top < height; top += blockSize)
        {
            for (var left = 0; left < width; left += blockSize)
            {
                DecodeBlock(BinaryPrimitives.ReadUInt128LittleEndian(blocks), blockSize, block);
                blocks = blocks[BlockBytes..];
                for (var y = 0; y < Math.Min(blockSize, height - top); y++)
                {
                    block.AsSpan(y * blockSize, Math.Min(blockSize, width - left))
                        .CopyTo(pixels.AsSpan((top + y) * width + left));
                }
            }
        }

        return pixels;
    }

    private static void DecodeBlock(UInt128 block, int blockSize, Colour32[] pixels)
    {
        if (Bits(block, 0, 9) == 0x1FC)
        {
            // A block of one colour. HDR colours aren't supported.
            Array.Fill(pixels, Bits(block, 9, 3) != 6 ? ErrorColour : new(
                (byte)Bits(block, 72, 8), (byte)Bits(block, 88, 8),
                (byte)Bits(block, 104, 8), (byte)Bits(block, 120, 8)));
            return;
        }

        var partitions = Bits(block, 11, 2) + 1;
        if (WeightGrid.Read(Bits(block, 0, 11), blockSize) is not { } grid || (grid.HasTwoPlanes && partitions == 4)
            || DecodeEndpoints(block, partitions, grid, out var secondPlaneChannel) is not { } colours)
        {
            Array.Fill(pixels, ErrorColour);
            return;
        }

        BlockPartition partition = new(partitions > 1 ? Bits(block, 13, 10) : 0, partitions, blockSize);
        // The weights are stored from the other end of the block, in reverse bit order.
        var weights = Array.ConvertAll(
            grid.Range.Unpack(Reverse(block), grid.Count), value => ValueExpander.ExpandWeight(value, grid.Range));
        for (var y = 0; y < blockSize; y++)
        {
            for (var x = 0; x < blockSize; x++)
            {
                var (from, to) = colours[partition[x, y]];
                var weight = grid.WeightAt(weights, 0, x, y, blockSize);
                var secondWeight = grid.HasTwoPlanes ? grid.WeightAt(weights, 1, x, y, blockSize) : weight;
                pixels[y * blockSize + x] = new(Mix(0), Mix(1), Mix(2), Mix(3));

                byte Mix(int part)
                {
                    var share = part == secondPlaneChannel ? secondWeight : weight;
                    // The format interpolates 16-bit values, of which the upper byte is used.
                    return (byte)((from[part] * 257 * (64 - share) + to[part] * 257 * share + 32 >> 6) >> 8);
                }
            }
        }
    }

    /// <summary>Returns the endpoints of all partitions of a block, or null if they are invalid.</summary>
    /// <param name="secondPlaneChannel">The colour channel to which the second layer of weights applies.</param>
    private static ColourEndpoints[]? DecodeEndpoints(
        UInt128 block, int partitions, WeightGrid grid, out int secondPlaneChannel)
    {
        var end = BlockBits - grid.BitCount;
        var modes = ReadEndpointModes(block, partitions, ref end);
        if (grid.HasTwoPlanes)
            end -= 2;
        secondPlaneChannel = grid.HasTwoPlanes ? Bits(block, end, 2) : 0;
        var begin = partitions == 1 ? 17 : 29;
        var count = modes.Sum(CountOf);
        var range = Array.FindLastIndex(IntegerSequence.All, candidate => candidate.BitCount(count) <= end - begin);
        if (count > MaxColourValues || range < FirstColourRange)
            return null;
        var sequence = IntegerSequence.All[range];
        var values = Array.ConvertAll(
            sequence.Unpack(block >> begin, count), value => ValueExpander.ExpandColour(value, sequence));
        var colours = new ColourEndpoints[partitions];
        for (int part = 0, index = 0; part < partitions; index += CountOf(modes[part++]))
        {
            if (ColourEndpoints.Decode(modes[part], values.AsSpan(index)) is not { } pair)
                return null;
            colours[part] = pair;
        }

        return colours;

        static int CountOf(int mode) => (mode / 4 + 1) * 2;
    }

    /// <summary>Reads the endpoint mode of each partition: the format of its colours. If they differ, some of their
    /// bits are right before the weights.</summary>
    private static int[] ReadEndpointModes(UInt128 block, int partitions, ref int end)
    {
        if (partitions == 1)
            return [Bits(block, 13, 4)];
        var sharedBits = Bits(block, 23, 2);
        var modeBits = Bits(block, 25, 4);
        var modes = new int[partitions];
        if (sharedBits == 0)
        {
            Array.Fill(modes, modeBits);
            return modes;
        }

        var extraBits = 3 * partitions - 4;
        end -= extraBits;
        modeBits |= Bits(block, end, extraBits) << 4;
        for (var part = 0; part < partitions; part++)
            modes[part] = (sharedBits - 1 + (modeBits >> part & 1)) * 4 + (modeBits >> partitions + 2 * part & 3);
        return modes;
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
