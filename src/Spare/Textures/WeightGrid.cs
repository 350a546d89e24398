namespace Spare;

/// <summary>The grid of weights of a block. It can be coarser than the pixels, and have a second plane for a single
/// colour channel.</summary>
internal readonly record struct WeightGrid(int Width, int Height, bool HasTwoPlanes, IntegerSequence Range)
{
    private const int MaxWeights = 64;
    private const int MinBits = 24;
    private const int MaxBits = 96;

    public int Count => Width * Height * (HasTwoPlanes ? 2 : 1);

    public int BitCount => Range.BitCount(Count);

    /// <summary>Reads the grid from the mode bits, or returns null if they are invalid.</summary>
    public static WeightGrid? Read(int mode, int blockSize)
    {
        // The ASTC format calls these two numbers A and B. Their meaning depends on the other bits.
        var a = mode >> 5 & 3;
        var b = mode >> 7 & 3;
        var isWide = (mode & 3) == 0;
        var precision = mode >> 4 & 1 | (isWide ? mode >> 2 & 3 : mode & 3) << 1;
        // The largest grids have no bits for precise weights or a second plane.
        var isPlain = isWide && b == 2;
        var (width, height) = isWide
            ? b switch
            {
                0 => (12, a + 2),
                1 => (a + 2, 12),
                2 => (a + 6, (mode >> 9 & 3) + 6),
                _ => a switch { 0 => (6, 10), 1 => (10, 6), _ => (0, 0) },
            }
            : (mode >> 2 & 3) switch
            {
                0 => (b + 4, a + 2),
                1 => (b + 8, a + 2),
                2 => (a + 2, b + 8),
                _ => (mode & 0x100) != 0 ? ((b & 1) + 2, a + 2) : (a + 2, (b & 1) + 6),
            };
        if (precision < 2 || width == 0 || width > blockSize || height > blockSize)
            return null;
        var range = IntegerSequence.All[precision - 2 + (isPlain ? 0 : 6 * (mode >> 9 & 1))];
        WeightGrid grid = new(width, height, !isPlain && (mode & 0x400) != 0, range);
        return grid.Count <= MaxWeights && grid.BitCount is >= MinBits and <= MaxBits ? grid : null;
    }

    /// <summary>Returns the weight of a pixel, interpolated between the four grid points around it.</summary>
    public int WeightAt(ReadOnlySpan<int> weights, int plane, int x, int y, int blockSize)
    {
        var scale = (1024 + blockSize / 2) / (blockSize - 1);
        var across = scale * x * (Width - 1) + 32 >> 6;
        var down = scale * y * (Height - 1) + 32 >> 6;
        var right = across & 15;
        var below = down & 15;
        var both = right * below + 8 >> 4;
        var index = (across >> 4) + (down >> 4) * Width;
        var planes = HasTwoPlanes ? 2 : 1;
        var count = Width * Height;
        return Weight(weights, index) * (16 - right - below + both) + Weight(weights, index + 1) * (right - both) +
            Weight(weights, index + Width) * (below - both) + Weight(weights, index + Width + 1) * both + 8 >> 4;

        // Points outside the grid have no weight.
        int Weight(ReadOnlySpan<int> all, int point) => point < count ? all[point * planes + plane] : 0;
    }
}
