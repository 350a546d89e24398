/*
 * Turns the events of a video page into analytics events. Subscribe attaches listeners to a page,
 * and these pass the current lesson to the Track overloads, which choose the event type, fill in
 * the shared fields and send it.
 */
using Orvo.Remoting.Analytics;
using Tirro.Model;

namespace Tirro.VideoLessons;

/// <summary>Reports which videos are watched, and how far.</summary>
internal static class TirroVideoAnalytics
{
    /// <summary>
    /// Call it once for a page, since a second call would add the listeners again and double the
    /// reports.
    /// </summary>
    public static void Subscribe(TirroVideoViewContent page)
    {
        page.OnVideoEventReceived.AddListener(
            static (lesson, kind) => Track(lesson, kind, DescribeSubtitles()));
        page.OnVideoChanged.AddListener(
            static lesson => Track(new SelectVideoEvent(), "Video changed", lesson, DescribeSubtitles()));
        // Comes from the play button only; pauses by headphones or the background aren't reported.
        page.OnVideoPaused.AddListener(
            static lesson => Track(new VideoPausedEvent(), "Video paused", lesson, DescribeSubtitles()));
    }

    /// <summary>Reports an event of a video.</summary>
    /// <param name="subtitles">"True" if the learner sees subtitles, and "False" if not. Null for videos that have
    /// none.</param>
    public static void Track(LessonInfo lesson, MediaEvent kind, string? subtitles = null)
    {
        // Other kinds, such as ReadyToPlay, send nothing. VideoControls raises LoadFailed before
        // it retries, so a video that fails twice is reported twice.
        if (kind == MediaEvent.LoadFailed)
            Track(new VideoLoadingFailedEvent(), "Video loading failed", lesson, subtitles);
        else if (kind == MediaEvent.Finished)
            Track(new CompleteVideoEvent(), "Video finished", lesson, subtitles);
        else if (kind == MediaEvent.Started)
            Track(new VideoPlaybackBeginEvent(), "Video started", lesson, subtitles);
    }

    private static string DescribeSubtitles() => $"{CoreModelLocator.CoreModel.Value.VideoSubtitles}";

    private static void Track(VideoPlayEvent videoEvent, string label, LessonInfo lesson, string? subtitles)
    {
        videoEvent.EventLabel = label;
        videoEvent.EventCategory = EventCategory.Activity;
        videoEvent.ActivityType = ActivityType.VideoPlay;
        videoEvent.ActivityTimestamp = Stage.Running.Clock.LocalNow.DateTime;
        videoEvent.VideoId = lesson.VideoUrl;
        videoEvent.SubtitleEnabled = subtitles;
        Analytics.Track(videoEvent);
    }
}
