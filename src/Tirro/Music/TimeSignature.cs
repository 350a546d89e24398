using System.Globalization;
using System.Text.RegularExpressions;

namespace Orvo.Music;

/// <summary>How strongly a beat is played: the first of a bar, the first of a group, or any other.</summary>
public enum BeatEmphasisType
{
    Weak,
    Accented,
    Strong,
}

/// <summary>The time signature of a song. Longer bars are divided into groups of beats.</summary>
public sealed partial class TimeSignature
{
    private const int MinGroupedBeats = 5;

    /// <summary>The maximum number of beats, since each of them is drawn and counted.</summary>
    private const int MaxBeats = 64;

    private static readonly int[] TripletSubdivision = [3];
    private static readonly int[] SevenSubdivision = [4, 3];

    /// <summary>Parses a time signature such as "6/8" anywhere in the text.</summary>
    public TimeSignature(string signature)
    {
        var match = Pattern.Match(signature);
        Beats = Number(1);
        BeatType = Number(2);
        Contract.Assert(Beats is > 0 and <= MaxBeats && BeatType > 0, $"Invalid time signature '{signature}'");
        Subdivision = Beats < MinGroupedBeats ? null : Beats == 7 ? SevenSubdivision : TripletSubdivision;

        int Number(int group) =>
            int.TryParse(match.Groups[group].ValueSpan, CultureInfo.InvariantCulture, out var number) ? number : 0;
    }

    /// <summary>Creates a time signature with groups of this size. Below 1 the bar isn't divided.</summary>
    public TimeSignature(int beats, int beatType, int subdivision)
    {
        Beats = beats;
        BeatType = beatType;
        Subdivision = subdivision < 1 ? null : [subdivision];
    }

    public int Beats { get; }

    public int BeatType { get; }

    /// <summary>The numbers of beats in the groups, which are repeated until the bar is full. Null if the bar isn't
    /// divided.</summary>
    public IReadOnlyList<int>? Subdivision { get; }

    public bool IsCompound => Subdivision is not null;

    [GeneratedRegex("([1-9][0-9]*)/([1-9][0-9]*)")]
    private static partial Regex Pattern { get; }

    /// <summary>Returns the emphasis of a beat, counted from the start of a bar or of the song.</summary>
    public BeatEmphasisType GetBeatPattern(int position)
    {
        var remaining = Beats == 0 ? position : position % Beats;
        if (remaining == 0)
            return BeatEmphasisType.Strong;
        if (Subdivision is null)
            return BeatEmphasisType.Weak;
        for (var group = 0; remaining > 0; group++)
            remaining -= Subdivision[group % Subdivision.Count];
        return remaining == 0 ? BeatEmphasisType.Accented : BeatEmphasisType.Weak;
    }
}
