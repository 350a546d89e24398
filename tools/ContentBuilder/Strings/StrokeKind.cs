namespace ContentBuilder.Strings;

/// How the hand goes over the strings.
internal enum StrokeKind
{
    Down,
    Up,
    Muted,
}
