/*
 * Stretches integers, laid out as IntegerSequence.Unpack leaves them with a base-3 or base-5 digit
 * above the plain bits, evenly over a fixed range. Plain bits alone go to Repeat; a digit with
 * plain bits goes to Mix, with a step and offset chosen by range. No state is kept between calls.
 */
namespace Spare;

/// <summary>Scales the values of a packed sequence to their full range: weights to 0–64, colours to 0–255. The
/// constants are defined by the ASTC format.</summary>
internal static class ValueExpander
{
    private const int MaxWeightBits = 6;
    private const int MaxColourBits = 8;

    public static int ExpandWeight(int value, IntegerSequence range)
    {
        var (digitBase, bits) = range;
        // A digit without plain bits is spread over 0 to 63 with rounding: base 5 gives 0, 16, 32,
        // 47 and 63.
        var weight = bits == 0 ? (value * 63 + digitBase / 2) / (digitBase - 1)
            : digitBase == 1 ? Repeat(value, bits, MaxWeightBits)
            : Mix(value, bits, 7, (digitBase, bits) switch
            {
                (3, 1) => (50, 0),
                (3, 2) => (23, 0x45 * UpperBits(value, bits)),
                (3, _) => (11, UpperBits(value, bits) * 0x21),
                (_, 1) => (28, 0),
                _ => (13, 0x42 * UpperBits(value, bits)),
            });
        // Six bits end at 63, so the upper half moves up by one to reach 64.
        return weight > 32 ? weight + 1 : weight;
    }

    public static int ExpandColour(int value, IntegerSequence range)
    {
        var (digitBase, bits) = range;
        var high = UpperBits(value, bits);
        // A range with a digit needs at least one plain bit here, as zero has no case of its own.
        return digitBase == 1 ? Repeat(value, bits, MaxColourBits) : Mix(value, bits, 9, (digitBase, bits) switch
        {
            (3, 1) => (204, 0),
            (3, 2) => (93, high * 0x116),
            (3, 3) => (44, high * 0x85),
            (3, 4) => (22, high * 0x41),
            (3, 5) => (11, high << 5 | high >> 2),
            (3, _) => (5, high << 4 | high >> 4),
            (_, 1) => (113, 0),
            (_, 2) => (54, high * 0x10C),
            (_, 3) => (26, high << 7 | high << 1 | high >> 1),
            (_, 4) => (13, high << 6 | high >> 1),
            _ => (6, high << 5 | high >> 3),
        });
    }

    /// <summary>Returns the plain bits without the lowest one.</summary>
    private static int UpperBits(int value, int bits) => (value & (1 << bits) - 1) >> 1;

    private static int Repeat(int value, int bits, int targetBits)
    {
        var repeated = 0;
        // The last copy is cut off to fit: for six bits, 1011 becomes 101110. With zero bits the
        // loop would never end.
        for (var shift = targetBits - bits; shift > -bits; shift -= bits)
            repeated |= shift >= 0 ? value << shift : value >> -shift;
        return repeated;
    }

    /// <summary>Combines the digit with the plain bits, of which the lowest inverts the result.</summary>
    private static int Mix(int value, int bits, int width, (int Step, int Offset) table)
    {
        var inversion = (value & 1) == 1 ? (1 << width) - 1 : 0;
        // Odd values count down from the top. Weight 5 in range (3, 1) has digit 2: 100 ^ 127 is
        // 27, and 27 >> 2 with bit 5 set gives 38.
        var mixed = (value >> bits) * table.Step + table.Offset ^ inversion;
        return inversion & 1 << width - 2 | mixed >> 2;
    }
}
