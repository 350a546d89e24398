namespace Tirro.Practice;

/// The chords that have a video.
public sealed record ChordInfoProvider(params IReadOnlyList<ChordInfo> ChordInfos)
{
    /// An empty one for a chord that isn't there.
    public ChordInfo GetChordInfo(string chord) => ChordInfos.FirstOrDefault(info => info.ChordName == chord);
}
