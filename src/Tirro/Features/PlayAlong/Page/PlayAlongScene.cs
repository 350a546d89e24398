using Tirro.Challenge;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>Builds the play-along page, and connects it with the tuner and the learner's progress.</summary>
internal static class PlayAlongScene
{
    private const string TunerUrl = "tune/?navigate_back=True";

    public static SceneObject Build()
    {
        var config = TirrookeConfiguration.Load();
        var loading = LoadingScreen.Build(config.LoadingScreenButtonText, TirrookeView.OnExitPressed);
        PlayListSongInfo songInfo = new();
        loading.Object.Add(songInfo.Object);
        SceneObject content = new("Song") { RectNode.Fill() };
        FirebaseSongPlayStatistics statistics = new();
        TirrookeView view = new()
        {
            SceneData = new()
            {
                LoadingScreen = loading, SongInfo = songInfo, SongPlayStats = statistics,
                OnTuneSelected = { static () => RouterSingleton.PushUrl(TunerUrl) },
                // Raised as soon as enough of the song was played, also if the learner leaves before its end.
                OnCompleteSong =
                {
                    Progression.Complete, static _ => DailyChallengeManager.Instance?.CountFeaturedSong(),
                },
            },
            ViewContainer = new(content, () =>
            {
                TirrookeViewContent page = new(config);
                TirrookeAnalytics.Subscribe(page);
                return page.Object;
            }),
        };
        return new("Play along")
        {
            RectNode.Fill(), view, statistics, PageFrame.Background(), content, loading.Object,
        };
    }
}
