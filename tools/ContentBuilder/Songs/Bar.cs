using ContentBuilder.Chords;

namespace ContentBuilder.Songs;

/// Chords stand with the beat at which they begin.
internal sealed record Bar(Metre Metre, (double At, ChordName Name)[] Chords, Note[] Notes)
{
    /// The pattern that the ukulele strums.
    public string Strum { get; init; } = "";

    /// The strings that are picked instead, one after the other; none if it strums.
    public int[] Picked { get; init; } = [];

    /// Who plays beside it.
    public string[] Band { get; init; } = [];

    /// Against a bar that is neither soft nor loud.
    public double Loudness { get; init; } = 1;
}
