using Modules.Content.Music;
using Modules.Init;

namespace Tirro.Browser;

/// <summary>Which songs come with a voice, or whatever sings their tune.</summary>
internal static class SungSongs
{
    /// <summary>A choice between songs with a voice and songs without one helps only where there are both.</summary>
    public static bool AreSome =>
        ServiceManager.GetInstance<IMusicContentService>() is { SongCatalog.Songs: var songs } content
        && songs.Select(song => IsSung(content, song)).Distinct().Count() > 1;

    public static bool IsSung(IMusicContentService content, ISong song) =>
        content.StreamingOptionsForSong(song).Streams
            .Any(static stream => stream.SongStreamVersion == SongStreamVersion.BandFull);
}
