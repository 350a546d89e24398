namespace ContentBuilder.Strings;

/// <summary>How the hand goes over the strings.</summary>
internal enum StrokeKind
{
    Down,
    Up,
    Muted,
}
