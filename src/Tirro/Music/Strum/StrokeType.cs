namespace Orvo.Music.Strum;

/// What the hand does at one place of a pattern; an invisible stroke takes time and is not drawn.
public enum StrokeType
{
    Downstroke,
    Upstroke,
    Muted,
    None,
    Invisible,
}
