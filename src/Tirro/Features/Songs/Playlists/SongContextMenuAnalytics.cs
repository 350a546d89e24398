using Orvo.Remoting.Analytics;

namespace Tirro.Songs;

/// <summary>Reports which songs are hidden and shown again.</summary>
internal static class SongContextMenuAnalytics
{
    public static void OnSongHidden(string song) => Track("Song_Hide", song);

    public static void OnSongUnhidden(string song) => Track("Song_Unhide", song);

    public static void OnArtistHidden(string artist) => Track("Artist_Hide", artist);

    public static void OnArtistUnhidden(string artist) => Track("Artist_Unhide", artist);

    private static void Track(string action, string subject) =>
        Analytics.Track(new SongHiddenEvent { Action = action, SongId = subject });

    /// <summary>Reports that a song, or all songs of an artist, were hidden or shown again.</summary>
    internal sealed class SongHiddenEvent : ITypedEvent
    {
        public string? Action;
        public string? SongId;
    }
}
