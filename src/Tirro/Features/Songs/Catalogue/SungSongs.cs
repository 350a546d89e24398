using Modules.Content.Music;
using Modules.Init;

namespace Tirro.Browser;

/// <summary>Tells which songs have a vocal track, or an instrument that plays the tune in its place.</summary>
internal static class SungSongs
{
    /// <summary>Whether there are songs with and without vocals, so that a filter makes sense.</summary>
    public static bool AreSome =>
        ServiceManager.GetInstance<IMusicContentService>() is { SongCatalog: { } songs } content
        && Stage.GetState<Answer>().For(songs, content);

    public static bool IsSung(IMusicContentService content, ISong song) =>
        content.StreamingOptionsForSong(song).Streams
            .Any(static stream => stream.SongStreamVersion == SongStreamVersion.BandFull);

    /// <summary>Caches the result for the current catalogue, which may have thousands of songs.</summary>
    private sealed class Answer
    {
        private ISongCatalog? _catalogue;
        private bool _areSome;

        public bool For(ISongCatalog catalogue, IMusicContentService content)
        {
            if (catalogue != _catalogue)
            {
                _catalogue = catalogue;
                _areSome = catalogue.Songs.DistinctBy(song => IsSung(content, song)).Count() > 1;
            }

            return _areSome;
        }
    }
}
