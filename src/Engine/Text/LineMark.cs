namespace Engine;

/// <summary>What a tag changes for a whole line or from a place on.</summary>
internal abstract record LineMark
{
    /// <summary>Where lines begin from now on.</summary>
    public sealed record Indent(Length By) : LineMark;

    /// <summary>Where the next character stands, from the left edge.</summary>
    public sealed record Position(Length At) : LineMark;

    /// <summary>None: as the label says.</summary>
    public sealed record Align(HorizontalAlignment? To) : LineMark;
}
