/*
 * Connects BlurHash texts with textures: a hash becomes a sprite or a mean colour, and a texture's
 * pixels become a hash.
 */
using Orvo.Core.Extensions;

namespace Orvo.UI.Utility;

/// <summary>Creates placeholders for images from the BlurHash in a catalogue.</summary>
public static class BlurhashDecoderExtension
{
    public static Promise<Sprite> ToBlurredSprite(string? blurhash, int width, int height, float punch) =>
        string.IsNullOrEmpty(blurhash)
            ? Promise<Sprite>.Rejected(new NotSupportedException("There is no BlurHash."))
            : Promise<string>.Resolved(blurhash).Then(hash => Decode(hash, width, height, punch).ToSprite());

    /// <summary>
    /// Throws a FormatException for an empty or malformed text, where ToBlurredSprite returns a
    /// rejected promise for an empty one.
    /// </summary>
    public static Colour ToAverageColor(string blurhash) => BlurHash.Mean(blurhash);

    private static Texture Decode(string blurhash, int width, int height, float punch)
    {
        Texture texture = new(width, height);
        texture.SetPixels(Array.ConvertAll(BlurHash.Decode(blurhash, width, height, punch), static c => (Colour32)c));
        return texture;
    }
}

/// <summary>Creates the BlurHash of an image, for a catalogue.</summary>
public static class BlurhashEncoderExtension
{
    /// <summary>
    /// Each component count must be from 1 to 9, or BlurHash.Encode throws. The text has 4 + 2 * X
    /// * Y characters, so 28 for 4 by 3.
    /// </summary>
    public static string Encode(this Texture texture, int componentsX, int componentsY) =>
        BlurHash.Encode(texture.GetPixels(), texture.Width, texture.Height, componentsX, componentsY);
}
