using Orvo.Remoting.Analytics;
using Tirro.Model;

namespace Tirro.Practice;

/// <summary>Reports which videos are watched, and how far.</summary>
internal static class TirroVideoAnalytics
{
    public static void Subscribe(TirroVideoViewContent page)
    {
        page.OnVideoEventReceived.AddListener(
            static (lesson, kind) => Track(lesson, kind, AreSubtitlesOn()));
        page.OnVideoChanged.AddListener(
            static lesson => Track(new SelectVideoEvent(), "Video changed", lesson, AreSubtitlesOn()));
        page.OnVideoPaused.AddListener(
            static lesson => Track(new VideoPausedEvent(), "Video paused", lesson, AreSubtitlesOn()));
    }

    /// <summary>Reports an event of a video. `subtitles` is null for videos of chords, which have none.</summary>
    public static void Track(LessonInfo lesson, MediaEvent kind, string? subtitles = null)
    {
        if (kind == MediaEvent.LoadFailed)
            Track(new VideoLoadingFailedEvent(), "Video loading failed", lesson, subtitles);
        else if (kind == MediaEvent.Finished)
            Track(new CompleteVideoEvent(), "Video finished", lesson, subtitles);
        else if (kind == MediaEvent.Started)
            Track(new VideoPlaybackBeginEvent(), "Video started", lesson, subtitles);
    }

    private static string AreSubtitlesOn() => $"{CoreModelLocator.CoreModel.Value.VideoSubtitles}";

    private static void Track(VideoPlayEvent happened, string label, LessonInfo lesson, string? subtitles)
    {
        happened.EventLabel = label;
        happened.EventCategory = EventCategory.Activity;
        happened.ActivityType = ActivityType.VideoPlay;
        happened.ActivityTimestamp = Stage.Running.Clock.LocalNow.DateTime;
        happened.VideoId = lesson.VideoUrl;
        happened.SubtitleEnabled = subtitles;
        Analytics.Track(happened);
    }
}
