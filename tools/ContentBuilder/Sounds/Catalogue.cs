/*
 * Gathers the pieces of four classes into one array, once.
 */
namespace ContentBuilder.Sounds;

/// <summary>All single sounds.</summary>
internal static class Catalogue
{
    public static Piece[] Pieces { get; } = [.. Tones.Pieces, .. Clicks.Pieces, .. Effects.Pieces, .. Strums.Pieces];
}
