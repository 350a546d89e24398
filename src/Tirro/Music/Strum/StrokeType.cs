namespace Orvo.Music.Strum;

/// <summary>A stroke of a strumming pattern. An invisible one takes time, but isn't drawn.</summary>
public enum StrokeType
{
    Downstroke,
    Upstroke,
    Muted,
    None,
    Invisible,
}
