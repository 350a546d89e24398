namespace Engine;

/// <summary>What a tag changes about lines, such as their indent, and not about characters.</summary>
internal abstract record LineMark
{
    /// <summary>Sets the indent of all following lines.</summary>
    public sealed record Indent(Length By) : LineMark;

    /// <summary>Sets the distance of the next character from the left edge.</summary>
    public sealed record Position(Length At) : LineMark;

    /// <summary>Sets the alignment, or resets it to the label's if null.</summary>
    public sealed record Align(HorizontalAlignment? To) : LineMark;
}
