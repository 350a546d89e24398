using Orvo.Remoting.Storage;

namespace Tirro.VideoLessons;

/// <summary>The packaged videos.</summary>
internal static class VideoFiles
{
    public const string Folder = "videos/";

    private static readonly (string Chord, string File)[] FirstChords =
        [.. new[] { "C", "Am", "F", "C7", "G7", "G" }.Select(static chord => (chord, $"chord-{chord}"))];

    /// <summary>The short videos of the first chords, in the standard tuning.</summary>
    public static ChordInfoProvider ChordVideos { get; } = Create(FirstChords);

    /// <summary>The same, and for later chords the lessons that teach them.</summary>
    public static ChordInfoProvider LibraryVideos { get; } = Create(
    [
        .. FirstChords, ("Em", "7-1"), ("Dm", "7-3"), ("D", "8-1"), ("A", "8-4"), ("A7", "14-1"), ("E7", "14-3"),
        ("Bb", "17-1"), ("D7", "18-1"), ("Bm", "18-3"),
    ]);

    public static ChordInfoProvider BaritoneLibraryVideos { get; } =
        Create([("C", "b1-3"), ("G", "b2-3"), ("D", "b3-1")]);

    private static ChordInfoProvider Create((string Chord, string File)[] videos) =>
        new([.. videos.Select(static video => new ChordInfo(video.Chord, $"{Folder}{video.File}.avi"))]);
}
