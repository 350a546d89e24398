namespace Engine;

/// <summary>The two colours between which the pixels of a block, or of one of its partitions, are
/// interpolated.</summary>
internal readonly record struct ColourEndpoints(int[] From, int[] To)
{
    private const int Opaque = 255;

    /// <summary>Decodes the colours, or returns null for HDR formats.</summary>
    /// <param name="mode">The format of the values.</param>
    public static ColourEndpoints? Decode(int mode, ReadOnlySpan<int> v)
    {
        // Up to 5 the formats are grey. 6 and 10 scale one colour; the others have two.
        switch (mode)
        {
            case 0:
                return new(Grey(v[0]), Grey(v[1]));
            case 1:
                var dark = v[0] >> 2 | v[1] & 0xC0;
                return new(Grey(dark), Grey(Math.Min(255, dark + (v[1] & 0x3F))));
            case 4:
                return new(Grey(v[0], v[2]), Grey(v[1], v[3]));
            case 5:
                var (light, lighter) = TransferHighBit(v[0], v[1]);
                var (alpha, more) = TransferHighBit(v[2], v[3]);
                return Clamped(Grey(light, alpha), Grey(light + lighter, alpha + more));
            case 6:
                return new(Scaled(v, Opaque), [v[0], v[1], v[2], Opaque]);
            case 10:
                return new(Scaled(v, v[4]), [v[0], v[1], v[2], v[5]]);
            case 8 or 12:
                int[] first = [v[0], v[2], v[4], mode == 12 ? v[6] : Opaque];
                int[] second = [v[1], v[3], v[5], mode == 12 ? v[7] : Opaque];
                return first[0] + first[1] + first[2] <= second[0] + second[1] + second[2]
                    ? new(first, second)
                    : new(ContractBlue(second), ContractBlue(first));
            case 9 or 13:
                var (red, redder) = TransferHighBit(v[0], v[1]);
                var (green, greener) = TransferHighBit(v[2], v[3]);
                var (blue, bluer) = TransferHighBit(v[4], v[5]);
                var (solid, solider) = mode == 13 ? TransferHighBit(v[6], v[7]) : (Opaque, 0);
                int[] near = [red, green, blue, solid];
                int[] far = [red + redder, green + greener, blue + bluer, solid + solider];
                return redder + greener + bluer >= 0 ? Clamped(near, far) : Clamped(
                    ContractBlue(far), ContractBlue(near));
            default:
                return null;
        }
    }

    private static int[] Grey(int light, int alpha = Opaque) => [light, light, light, alpha];

    private static int[] Scaled(ReadOnlySpan<int> v, int alpha) =>
        [v[0] * v[3] >> 8, v[1] * v[3] >> 8, v[2] * v[3] >> 8, alpha];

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
