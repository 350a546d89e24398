namespace Orvo.Remoting.Storage;

/// <summary>The video or image that shows how to play a chord. Without a video, pages show its diagram
/// instead.</summary>
public readonly record struct ChordInfo(string? chordName, string? videoUrl = null, Sprite? image = null);

/// <summary>Provides the videos and images of the chords in a tuning.</summary>
public sealed class ChordInfoProvider(params IReadOnlyList<ChordInfo> chordInfos)
{
    public bool IsEmpty => chordInfos.Count == 0;

    /// <summary>Returns the chord's videos and images, or an empty value if it isn't listed.</summary>
    public ChordInfo GetChordInfo(string? chord) => chordInfos.FirstOrDefault(c => c.chordName == chord);
}
