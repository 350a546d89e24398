using Orvo.Remoting.Storage;

namespace Tirro.VideoLessons;

/// <summary>The packaged videos.</summary>
internal static class VideoFiles
{
    public const string Folder = "videos/";

    /// <summary>The videos of the first chords, in the standard tuning.</summary>
    public static ChordInfoProvider ChordVideos { get; } = new(
    [
        .. new[] { "C", "Am", "F", "C7", "G7", "G" }
            .Select(static chord => new ChordInfo(chord, $"{Folder}chord-{chord}.avi")),
    ]);
}
