namespace Orvo.Remoting.Storage;

/// A chord's video lesson and picture.
public readonly record struct ChordInfo(string? chordName, string? videoUrl, Sprite? image);

/// The chords of one tuning.
public sealed class ChordInfoProvider(params IReadOnlyList<ChordInfo> chordInfos)
{
    /// Empty for a chord that is not listed.
    public ChordInfo GetChordInfo(string? chord) => chordInfos.FirstOrDefault(c => c.chordName == chord);
}
