using System.Text.Json.Serialization;

namespace Tirro.Model;

/// How the learner played the chords of a song that was played to its end. The arrays have an entry for each chord.
public record struct ChordHistoryDatapoint
{
    public string songId;
    public string[] labels;
    public int[] repetitions;
    public int[] totalChords;

    /// From 0 to 1.
    public float[] percentages;

    /// Stored as the name that the rest is stored under.
    [JsonIgnore]
    public DateTime timeStamp;
}
