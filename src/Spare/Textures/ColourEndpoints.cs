namespace Spare;

/// <summary>The two colours between which the pixels of a block, or of one of its partitions, are
/// interpolated.</summary>
internal readonly record struct ColourEndpoints(int[] From, int[] To)
{
    private const int Opaque = 255;

    /// <summary>Decodes the colours, or returns null for HDR formats.</summary>
    /// <param name="mode">The format of the values.</param>
    public static ColourEndpoints? Decode(int mode, ReadOnlySpan<int> values)
    {
        // Formats up to 5 are grey. 6 and 10 store one colour, and scale it for the other; the rest store both.
        switch (mode)
        {
            case 0:
                return new(Grey(values[0]), Grey(values[1]));
            case 1:
                var dark = values[0] >> 2 | values[1] & 0xC0;
                return new(Grey(dark), Grey(Math.Min(255, dark + (values[1] & 0x3F))));
            case 4:
                return new(Grey(values[0], values[2]), Grey(values[1], values[3]));
            case 5:
                var (light, lightChange) = TransferHighBit(values[0], values[1]);
                var (alpha, alphaChange) = TransferHighBit(values[2], values[3]);
                return Clamped(Grey(light, alpha), Grey(light + lightChange, alpha + alphaChange));
            case 6:
                return new(Scaled(values, Opaque), [values[0], values[1], values[2], Opaque]);
            case 10:
                return new(Scaled(values, values[4]), [values[0], values[1], values[2], values[5]]);
            case 8 or 12:
                int[] first = [values[0], values[2], values[4], mode == 12 ? values[6] : Opaque];
                int[] second = [values[1], values[3], values[5], mode == 12 ? values[7] : Opaque];
                return first[0] + first[1] + first[2] <= second[0] + second[1] + second[2]
                    ? new(first, second)
                    : new(ContractBlue(second), ContractBlue(first));
            case 9 or 13:
                var (red, redChange) = TransferHighBit(values[0], values[1]);
                var (green, greenChange) = TransferHighBit(values[2], values[3]);
                var (blue, blueChange) = TransferHighBit(values[4], values[5]);
                var (opacity, opacityChange) = mode == 13 ? TransferHighBit(values[6], values[7]) : (Opaque, 0);
                int[] from = [red, green, blue, opacity];
                int[] to = [red + redChange, green + greenChange, blue + blueChange, opacity + opacityChange];
                return redChange + greenChange + blueChange >= 0 ? Clamped(from, to) : Clamped(
                    ContractBlue(to), ContractBlue(from));
            default:
                return null;
        }
    }

    private static int[] Grey(int light, int alpha = Opaque) => [light, light, light, alpha];

    private static int[] Scaled(ReadOnlySpan<int> values, int alpha) =>
        [values[0] * values[3] >> 8, values[1] * values[3] >> 8, values[2] * values[3] >> 8, alpha];

    /// <summary>Expands colours near grey, in which red and green are stored relative to blue.</summary>
    private static int[] ContractBlue(int[] c) => [c[0] + c[2] >> 1, c[1] + c[2] >> 1, c[2], c[3]];

    /// <summary>Moves the highest bit of the second value to the first. What remains of the second is a signed
    /// difference.</summary>
    private static (int Value, int Difference) TransferHighBit(int value, int difference)
    {
        var signed = difference >> 1 & 0x3F;
        return (value >> 1 | difference & 0x80, signed >= 0x20 ? signed - 0x40 : signed);
    }

    private static ColourEndpoints Clamped(int[] from, int[] to) => new(Clamp(from), Clamp(to));

    private static int[] Clamp(int[] colour) => Array.ConvertAll(colour, static part => Math.Clamp(part, 0, 255));
}
