using Modules.Content.Music;
using Modules.Init;

namespace Tirro.Songs;

/// <summary>Tells which songs have a vocal track, or an instrument that plays the tune in its place.</summary>
internal static class SongVocals
{
    /// <summary>Whether there are songs with and without vocals, so that a filter makes sense.</summary>
    public static bool IsFilterUseful =>
        ServiceManager.GetInstance<IMusicContentService>() is { SongCatalog: { } songs } content
        && Stage.GetState<FilterCache>().IsFilterUseful(songs, content);

    public static bool HasVocals(IMusicContentService content, ISong song) =>
        content.StreamingOptionsForSong(song).Streams
            .Any(static stream => stream.SongStreamVersion == SongStreamVersion.BandFull);

    /// <summary>Caches the result for the current catalogue, which may have thousands of songs.</summary>
    private sealed class FilterCache
    {
        private ISongCatalog? _catalogue;
        private bool _isFilterUseful;

        public bool IsFilterUseful(ISongCatalog catalogue, IMusicContentService content)
        {
            if (catalogue != _catalogue)
            {
                _catalogue = catalogue;
                _isFilterUseful = catalogue.Songs.DistinctBy(song => HasVocals(content, song)).Count() > 1;
            }

            return _isFilterUseful;
        }
    }
}
