namespace Orvo.Music.Strum;

/// <summary>The kind of a stroke. The last two are pauses, of which only the first is drawn.</summary>
public enum StrokeType
{
    Downstroke,
    Upstroke,
    Muted,
    None,
    Invisible,
}
