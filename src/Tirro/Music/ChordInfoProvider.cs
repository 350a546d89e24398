namespace Orvo.Remoting.Storage;

/// <summary>What there is to see of a chord being played. Without a video it is shown as a diagram.</summary>
public readonly record struct ChordInfo(string? chordName, string? videoUrl = null, Sprite? image = null);

/// <summary>The chords of one tuning.</summary>
public sealed class ChordInfoProvider(params IReadOnlyList<ChordInfo> chordInfos)
{
    public bool IsEmpty => chordInfos.Count == 0;

    /// <summary>Empty for a chord that is not listed.</summary>
    public ChordInfo GetChordInfo(string? chord) => chordInfos.FirstOrDefault(c => c.chordName == chord);
}
