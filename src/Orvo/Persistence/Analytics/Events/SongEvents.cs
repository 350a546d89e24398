namespace Orvo.Remoting.Analytics;

/// <summary>A song that is played. The fields in lower case are never set; <see cref="SongDetails"/> contains these
/// values as JSON.</summary>
public class SongPlayEvent : ActivityEvent
{
    public string? SongId;

    /// <summary>Separated by commas.</summary>
    public string? SongChords;
    public bool Favorite;
    public string? SongDetails;
    public int tempo;
    public int duration;
    public int play_tempo;
    public int begin;
    public int end;
    public int position;
    public string? locale;
}

// This application only reports the last of the following events.
[EventName("select")]
public class SelectSongEvent : SongPlayEvent;

[EventName("enter")]
public class EnterSongEvent : SongPlayEvent;

[EventName("exit")]
public class ExitSongEvent : SongPlayEvent;

[EventName("complete")]
public class CompleteSongEvent : SongPlayEvent;

[EventName("player")]
public class KaraokeEvent : SongPlayEvent;

[EventName("song_play")]
public class SongEvent : SongPlayEvent;
