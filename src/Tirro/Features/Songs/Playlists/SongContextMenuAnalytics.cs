using Orvo.Remoting.Analytics;

namespace Tirro.Browser;

/// <summary>Reports what learners keep out of their lists, and what they bring back.</summary>
internal static class SongContextMenuAnalytics
{
    public static void OnSongHidden(string song) => Track("Song_Hide", song);

    public static void OnSongUnhidden(string song) => Track("Song_Unhide", song);

    public static void OnArtistHidden(string artist) => Track("Artist_Hide", artist);

    public static void OnArtistUnhidden(string artist) => Track("Artist_Unhide", artist);

    private static void Track(string action, string what) =>
        Analytics.Track(new SongHiddenEvent { Action = action, SongId = what });

    internal sealed class SongHiddenEvent : ITypedEvent
    {
        public string? Action;
        public string? SongId;
    }
}
