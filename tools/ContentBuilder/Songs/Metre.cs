namespace ContentBuilder.Songs;

/// <summary>The beats of a bar, and the note that is one of them.</summary>
internal readonly record struct Metre(int Beats, int Unit)
{
    private const int MostBeats = 16;

    /// <summary>Where a foot would tap: in six small beats on the first and the fourth, in a waltz on the first
    /// only.</summary>
    public bool IsStrong(int beat) => beat % (Beats % 3 == 0 ? 3 : 2) == 0;

    /// <summary>How much a stroke or a syllable at this beat weighs: most where the foot taps, least between the
    /// beats.</summary>
    public double Weight(double at) =>
        Math.Abs(at - Math.Round(at)) > 1e-6 ? 0.72 : IsStrong((int)Math.Round(at)) ? 1 : 0.84;

    public static Metre Parse(string text) =>
        text.Split('/') is [var beats, ("2" or "4" or "8" or "16") and var unit]
        && int.TryParse(beats, out var count) && count is > 0 and <= MostBeats
            ? new(count, int.Parse(unit))
            : throw new FormatException($"'{text}' is no metre, such as 4/4.");

    public override string ToString() => $"{Beats}/{Unit}";
}
