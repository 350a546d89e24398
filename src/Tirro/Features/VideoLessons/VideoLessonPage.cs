using Orvo.Remoting.Storage;
using Tirro.Shell;

namespace Tirro.VideoLessons;

/// <summary>The pages with videos: lessons, single videos, and the chords of a song.</summary>
internal static class VideoLessonPage
{
    private const string PlaylistRoute = "video/lesson";

    public static IReadOnlyList<PageEntry> Entries(IAssetProvider assets) =>
    [
        Page("video", "Chord videos", () => Build(assets, PlayerType.Chords)),
        Page("karaoke/chords", "Chord videos of a song", () => Build(assets, PlayerType.Chords, isOfSong: true)),
        Page(PlaylistRoute, "Video lesson", () => Build(assets, PlayerType.Playlist)),
        Page("video/vimeo", "Video", () => Build(assets, PlayerType.Vimeo)),
    ];

    private static PageEntry Page(string route, string title, Func<SceneObject> build) =>
        new(route, title, build) { GrowsWithWindow = true };

    private static SceneObject Build(IAssetProvider assets, PlayerType kind, bool isOfSong = false) =>
        ViewPage.Build("Video lesson", page => new TirroVideoView
        {
            Kind = kind, PlaylistFolder = PlaylistRoute + "/",
            SceneData = new()
            {
                AssetProvider = assets, ChordInfoProvider = VideoFiles.ChordVideos,
                OnClose = { RouterSingleton.GoBack },
                // Watching a song's chords doesn't count as playing the song.
                OnCompleteVideoContent = isOfSong ? new() : new() { Progression.Complete },
                // Lessons start by themselves, since the learner has already tapped their card.
                PlayVideoByDefault = kind != PlayerType.Chords,
            },
            ViewContainer = new(page, () =>
            {
                TirroVideoViewContent content = new(isOfSong);
                TirroVideoAnalytics.Subscribe(content);
                return content.Object;
            }),
        });
}
