namespace Orvo.Remoting.Storage;

/// What there is to see of a chord being played. Without a video it is shown as a diagram.
public readonly record struct ChordInfo(string? chordName, string? videoUrl = null, Sprite? image = null);

/// The chords of one tuning.
public sealed class ChordInfoProvider(params IReadOnlyList<ChordInfo> chordInfos)
{
    public bool IsEmpty => chordInfos.Count == 0;

    /// Empty for a chord that is not listed.
    public ChordInfo GetChordInfo(string? chord) => chordInfos.FirstOrDefault(c => c.chordName == chord);
}
