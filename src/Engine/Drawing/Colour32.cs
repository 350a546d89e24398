namespace Engine;

/// <summary>A colour in four bytes, as used in pixels and vertices. Not premultiplied.</summary>
public readonly record struct Colour32(byte R, byte G, byte B, byte A = 255)
{
    public static implicit operator Colour(Colour32 colour) =>
        new(colour.R / 255f, colour.G / 255f, colour.B / 255f, colour.A / 255f);

    /// <summary>Rounds to the nearest values.</summary>
    public static explicit operator Colour32(Colour colour) =>
        new(ToByte(colour.R), ToByte(colour.G), ToByte(colour.B), ToByte(colour.A));

    private static byte ToByte(float channel) => (byte)MathF.Round(Math.Clamp(channel, 0, 1) * 255);
}
