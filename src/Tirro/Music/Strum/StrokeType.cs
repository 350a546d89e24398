namespace Orvo.Music.Strum;

/// <summary>What the hand does at one place of a pattern; an invisible stroke takes time and is not drawn.</summary>
public enum StrokeType
{
    Downstroke,
    Upstroke,
    Muted,
    None,
    Invisible,
}
