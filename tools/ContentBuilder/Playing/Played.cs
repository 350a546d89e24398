namespace ContentBuilder.Playing;

/// A note as it is played. Notes of one voice follow each other, as those of a string or a breath do.
internal readonly record struct Played(double Second, double Length, int Pitch, double Strength)
{
    public int Voice { get; init; }

    /// On the same breath as the note before.
    public bool IsSlur { get; init; }
}
