namespace Engine;

/// What a tag changes for a whole line or from a place on.
internal abstract record LineMark
{
    /// Where lines begin from now on.
    public sealed record Indent(Length By) : LineMark;

    /// Where the next character stands, from the left edge.
    public sealed record Place(Length At) : LineMark;

    /// None: as the label says.
    public sealed record Align(HorizontalAlignment? To) : LineMark;
}
