namespace Spare;

/// <summary>Computes to which partition of its block a pixel belongs. The patterns are generated from a hash of their
/// number.</summary>
internal readonly struct BlockPartition
{
    private readonly int _count;
    private readonly int _scaleShift;
    private readonly uint _noise;
    private readonly int[] _slopes;

    public BlockPartition(int number, int count, int blockSize)
    {
        _count = count;
        // Small blocks use the pattern at twice the scale.
        _scaleShift = blockSize * blockSize < 31 ? 1 : 0;
        var seed = number + (count - 1) * 1024;
        _noise = Hash((uint)seed);
        var (even, odd) = ((seed & 2) != 0 ? 4 : 5, count == 3 ? 6 : 5);
        if ((seed & 1) == 0)
            (even, odd) = (odd, even);
        _slopes = new int[8];
        for (var i = 0; i < _slopes.Length; i++)
        {
            var slope = (int)(_noise >> 4 * i & 0xF);
            _slopes[i] = slope * slope >> (i % 2 == 0 ? even : odd);
        }
    }

    /// <summary>The partition to which this pixel of the block belongs.</summary>
    public int this[int x, int y]
    {
        get
        {
            if (_count == 1)
                return 0;
            var best = 0;
            var highest = -1;
            for (var i = 0; i < _count; i++)
            {
                var slope = _slopes[2 * i] * (x << _scaleShift) + _slopes[2 * i + 1] * (y << _scaleShift);
                var height = slope + (int)(_noise >> 14 - 4 * i) & 0x3F;
                if (height > highest)
                {
                    best = i;
                    highest = height;
                }
            }

            return best;
        }
    }

    /// <summary>The hash function of the ASTC format.</summary>
    private static uint Hash(uint p)
    {
        p ^= p >> 15;
        p -= p << 17;
        p += p << 7;
        p += p << 4;
        p ^= p >> 5;
        p += p << 16;
        p ^= p >> 7;
        p ^= p >> 3;
        p ^= p << 6;
        return p ^ p >> 17;
    }
}
