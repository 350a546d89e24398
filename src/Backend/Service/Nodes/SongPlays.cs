namespace Backend;

/// <summary>The counts of how often each song is played, for each kind of ukulele. Devices may only add one.</summary>
internal static class SongPlays
{
    /// <summary>How many values a count has.</summary>
    public const int ValueCount = 2;

    /// <summary>The name of the published list of popular songs, which devices can't change.</summary>
    private const string Popularity = "freq";

    private static readonly string[] Members = ["count", "weight"];

    /// <summary>Whether a write only adds one to the counts of a song.</summary>
    /// <param name="path">The path below "song_stats".</param>
    public static bool IsIncrement(ReadOnlySpan<string> path, object? oldCount, object? newCount) =>
        path is [not Popularity, _] && Tree.Children(newCount).Count() == ValueCount &&
        Members.All(name => NumberAt(newCount, name) == NumberAt(oldCount, name) + 1);

    // Returns NaN for a value that isn't a number. NaN equals nothing, so such a count can't be increased.
    private static double NumberAt(object? count, string name) => Tree.At(count, [name]) switch
    {
        null => 0,
        long number => number,
        double number => number,
        _ => double.NaN,
    };
}
