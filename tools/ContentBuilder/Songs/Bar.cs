using ContentBuilder.Chords;

namespace ContentBuilder.Songs;

/// <summary>Chords stand with the beat at which they begin.</summary>
internal sealed record Bar(Metre Metre, (double At, ChordName Name)[] Chords, Note[] Notes)
{
    /// <summary>The pattern that the ukulele strums.</summary>
    public string Strum { get; init; } = "";

    /// <summary>The strings that are picked instead, one after the other; none if it strums.</summary>
    public int[] Picked { get; init; } = [];

    /// <summary>Who plays beside it.</summary>
    public string[] Band { get; init; } = [];

    /// <summary>Against a bar that is neither soft nor loud.</summary>
    public double Loudness { get; init; } = 1;
}
