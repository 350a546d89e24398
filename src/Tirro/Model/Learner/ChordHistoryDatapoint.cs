using System.Text.Json.Serialization;

namespace Tirro.Model;

/// <summary>How the learner played the chords of a song that was played to its end. The arrays have an entry for each
/// chord.</summary>
public record struct ChordHistoryDatapoint
{
    public string songId;
    public string[] labels;

    /// <summary>How often each chord was heard.</summary>
    public int[] repetitions;

    /// <summary>How often each chord had to be played.</summary>
    public int[] totalChords;

    /// <summary>The share of each chord's occurrences that were heard, from 0 to 1.</summary>
    public float[] percentages;

    /// <summary>The time of the result. It isn't part of the JSON, since the result is stored under it.</summary>
    [JsonIgnore]
    public DateTime timeStamp;
}
