using Orvo.Remoting.Analytics;
using Tirro.VideoLessons;

namespace Tirro.Practice;

/// <summary>Reports which chords are looked up, and which become favourites. The events call a chord a song.</summary>
internal static class ChordLibraryAnalytics
{
    public static void Subscribe(ChordLibraryPageSceneData page)
    {
        page.OnVideoEventReceived.AddListener(static (chord, kind) => TirroVideoAnalytics.Track(chord, kind));
        page.OnSelectChord.AddListener(OnSongSelect);
        page.OnFavoriteAdded.AddListener(OnFavoriteAdded);
        page.OnFavoriteRemoved.AddListener(OnFavoriteRemoved);
    }

    public static void OnSongSelect(string? chord) => Analytics.Track(new ChordLibSongSelect { SongId = chord });

    public static void OnFavoriteAdded(string? chord) =>
        Analytics.Track(new ChordLibFavoriteAdd { SongId = chord });

    public static void OnFavoriteRemoved(string? chord) =>
        Analytics.Track(new ChordLibFavoriteRemove { SongId = chord });

    /// <summary>Reported when a chord becomes a favourite.</summary>
    internal sealed class ChordLibFavoriteAdd : ITypedEvent
    {
        public string? SongId;
    }

    /// <summary>Reported when a chord is no longer a favourite.</summary>
    internal sealed class ChordLibFavoriteRemove : ITypedEvent
    {
        public string? SongId;
    }

    /// <summary>Reported when a chord is looked up.</summary>
    internal sealed class ChordLibSongSelect : ITypedEvent
    {
        public string? SongId;
    }
}
