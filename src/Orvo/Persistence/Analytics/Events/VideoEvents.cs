/*
 * Defines video events that share the fields of VideoPlayEvent and differ only in their type and
 * the name in their EventName attribute.
 */
namespace Orvo.Remoting.Analytics;

/// <summary>A video that is played. The fields in lower case are never set.</summary>
public class VideoPlayEvent : ActivityEvent
{
    public string? VideoId;
    public string? VideoDetails;
    public int video_duration;
    public int speed;
    public string? orientation;
    public int begin;
    public int end;
    public int duration;
    public string? SubtitleEnabled;
}

/// <summary>
/// The song events use "select", "enter", "exit" and "complete" too, so these names alone don't
/// tell a video from a song.
/// </summary>
[EventName("select")]
public class SelectVideoEvent : VideoPlayEvent;

[EventName("enter")]
public class EnterVideoEvent : VideoPlayEvent;

[EventName("exit")]
public class ExitVideoEvent : VideoPlayEvent;

[EventName("complete")]
public class CompleteVideoEvent : VideoPlayEvent;

[EventName("failed")]
public class VideoLoadingFailedEvent : VideoPlayEvent;

[EventName("begin")]
public class VideoPlaybackBeginEvent : VideoPlayEvent;

[EventName("paused")]
public class VideoPausedEvent : VideoPlayEvent;
