namespace Spare;

/// <summary>The encoding of a sequence of integers, which are packed as densely as their range allows: some plain bits
/// each and, for ranges of three or five times a power of two, a further digit. Several digits share a group of
/// bits.</summary>
/// <param name="DigitBase">The base of the further digit, 3 or 5, or 1 if there is none.</param>
/// <param name="Bits">The number of plain bits.</param>
internal readonly record struct IntegerSequence(int DigitBase, int Bits)
{
    private static readonly int[] TritBits = [2, 2, 1, 2, 1];
    private static readonly int[] QuintBits = [3, 2, 2];
    private static readonly int[] NoDigitBits = [0];

    /// <summary>All ranges, from the smallest to the largest, which is 0 to 255.</summary>
    public static readonly IntegerSequence[] All =
    [
        new(1, 1), new(3, 0), new(1, 2), new(5, 0), new(3, 1), new(1, 3), new(5, 1), new(3, 2), new(1, 4), new(5, 2),
        new(3, 3), new(1, 5), new(5, 3), new(3, 4), new(1, 6), new(5, 4), new(3, 5), new(1, 7), new(5, 5), new(3, 6),
        new(1, 8),
    ];

    public int BitCount(int count) => count * Bits + DigitBase switch
    {
        3 => (8 * count + 4) / 5,
        5 => (7 * count + 2) / 3,
        _ => 0,
    };

    /// <summary>Unpacks the values, with the digit of each above its plain bits.</summary>
    public int[] Unpack(UInt128 stream, int count)
    {
        // The last group can be incomplete, and is followed by other data.
        stream &= (UInt128.One << BitCount(count)) - 1;
        var digitBits = DigitBase switch { 3 => TritBits, 5 => QuintBits, _ => NoDigitBits };
        var values = new int[count];
        for (var first = 0; first < count; first += digitBits.Length)
        {
            var group = 0;
            var length = 0;
            for (var i = 0; i < digitBits.Length; i++)
            {
                var plain = ReadBits(ref stream, Bits);
                if (first + i < count)
                    values[first + i] = plain;
                group |= ReadBits(ref stream, digitBits[i]) << length;
                length += digitBits[i];
            }

            var digits = DigitBase switch { 3 => DecodeTrits(group), 5 => DecodeQuints(group), _ => NoDigitBits };
            for (var i = 0; i < digitBits.Length && first + i < count; i++)
                values[first + i] |= digits[i] << Bits;
        }

        return values;
    }

    private static int ReadBits(ref UInt128 stream, int bits)
    {
        var value = (int)(uint)(stream & ((UInt128.One << bits) - 1));
        stream >>= bits;
        return value;
    }

    /// <summary>Decodes five base-3 digits from eight bits.</summary>
    private static int[] DecodeTrits(int t)
    {
        var (rest, third, fourth) = (t >> 2 & 7) == 7 ? (t >> 3 & 0x1C | t & 3, 2, 2)
            : (t >> 5 & 3) == 3 ? (t & 0x1F, t >> 7, 2)
            : (t & 0x1F, t >> 5 & 3, t >> 7);
        int[] low = (rest & 3) == 3 ? [rest >> 2 & (~(rest >> 3) & 1) | rest >> 2 & 2, rest >> 4, 2]
            : (rest >> 2 & 3) == 3 ? [rest & 3, 2, 2]
            : [rest & (~(rest >> 1) & 1) | rest & 2, rest >> 2 & 3, rest >> 4];
        return [.. low, third, fourth];
    }

    /// <summary>Decodes three base-5 digits from seven bits.</summary>
    private static int[] DecodeQuints(int q)
    {
        if ((q >> 1 & 3) == 3 && (q >> 5 & 3) == 0)
            return [4, 4, (q & 1) == 1 ? 4 : q >> 3 & 3];
        var (rest, last) = (q >> 1 & 3) == 3
            ? ((q >> 3 & 3) << 3 | (~(q >> 5) & 3) << 1 | q & 1, 4)
            : (q & 0x1F, q >> 5 & 3);
        return (rest & 7) == 5 ? [rest >> 3, 4, last] : [rest & 7, rest >> 3, last];
    }
}
