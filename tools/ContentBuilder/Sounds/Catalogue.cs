namespace ContentBuilder.Sounds;

/// All single sounds.
internal static class Catalogue
{
    public static Piece[] Pieces { get; } = [.. Tones.Pieces, .. Clicks.Pieces, .. Effects.Pieces, .. Strums.Pieces];
}
