namespace Backend;

/// <summary>Counts of how often everybody plays each song, one for each kind of ukulele. A device adds one for a play
/// of its own, and changes nothing else there.</summary>
internal static class SongPlays
{
    public const string Name = "song_stats";

    /// <summary>Values of one count.</summary>
    public const int Size = 2;

    /// <summary>Is published beside them: what everybody's searches show first.</summary>
    private const string Popularity = "freq";

    private static readonly string[] Members = ["count", "weight"];

    /// <param name="path">Below the name of the counts.</param>
    public static bool IsOneMore(ReadOnlySpan<string> path, object? known, object? value) =>
        path is [not Popularity, _] && Tree.Children(value).Count() == Size &&
        Members.All(name => NumberAt(value, name) == NumberAt(known, name) + 1);

    private static double NumberAt(object? count, string name) => Tree.At(count, [name]) switch
    {
        null => 0,
        long number => number,
        double number => number,
        _ => double.NaN,
    };
}
