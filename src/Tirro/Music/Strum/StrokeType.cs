namespace Orvo.Music.Strum;

/// <summary>The kind of a stroke in a strumming pattern.</summary>
public enum StrokeType
{
    Downstroke,
    Upstroke,
    Muted,
    /// <summary>A pause.</summary>
    None,
    /// <summary>A pause that isn't drawn.</summary>
    Invisible,
}
