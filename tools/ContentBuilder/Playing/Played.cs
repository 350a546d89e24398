namespace ContentBuilder.Playing;

/// <summary>A note as it is played. Notes of one voice follow each other, as those of a string or a breath
/// do.</summary>
internal readonly record struct Played(double Second, double Length, int Pitch, double Strength)
{
    public int Voice { get; init; }

    /// <summary>On the same breath as the note before.</summary>
    public bool IsSlur { get; init; }
}
