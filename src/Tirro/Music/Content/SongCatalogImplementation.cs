/*
 * Holds the parsed song catalog as plain objects and records. SongCatalogReader creates the
 * artists first, then the songs that refer to them, and fills in overlay tags and categories last.
 * MusicContentService answers its lookups from the dictionaries, whose keys are the ids in the
 * catalog's JSON.
 */
using Orvo.Music;

namespace Modules.Content.Music;

internal sealed class SongImplementation(string id, string title, ArtistImplementation artist, DateTime created)
    : ISong
{
    public string Title => title;

    /// <summary>
    /// Read from the artist object that the song shares with the catalog.
    /// </summary>
    public string Artist => artist.Title;

    public string Id => id;

    public List<string> Tags { get; } = [];

    /// <summary>
    /// Filled by SetCategories in the order of the categories, so the one with the highest priority
    /// comes first.
    /// </summary>
    public List<string> Categories { get; } = [];

    /// <summary>
    /// Can be set because the overlay's new tag replaces the date estimated from the id.
    /// </summary>
    public DateTime CreatedDate { get; set; } = created;

    public override string ToString() => $"[SongImplementation: Id={Id}, Title={Title}, Artist={Artist}]";
}

internal sealed class ArtistImplementation(string title) : IArtist
{
    public string Title => title;

    /// <summary>
    /// Holds the songs whose artist list names this artist. Being only the primary artist of a song
    /// doesn't add it here.
    /// </summary>
    public ICollection<ISong> Contents { get; } = new List<ISong>();

    public List<string> Tags { get; } = [];
}

internal sealed class SongCategoryImplementation(string id, string title) : ISongCategory
{
    public Action<ISongCategory>? OnCategoryChanged { get; set; }

    public string Id => id;

    public string Title => title;

    public bool Published { get; set; } = true;

    public ICollection<ISong> Contents { get; } = new List<ISong>();
}

/// <summary>The catalog in memory, with everything about a song by its id.</summary>
internal sealed class SongCatalogImplementation : ISongCatalog
{
    public Action<ISongCatalog>? OnCatalogChanged { get; set; }

    public IReadOnlyList<ISongCategory> Categories { get; set; } = [];

    public List<SongImplementation> Songs { get; } = [];

    public List<IArtist> Artists { get; } = [];

    public Dictionary<string, SongImplementation> SongById { get; } = [];

    /// <summary>
    /// Several ids can lead to one artist, as both spellings of the traditional one do.
    /// </summary>
    public Dictionary<string, ArtistImplementation> ArtistById { get; } = [];

    public Dictionary<string, ISongStreamingOptions> StreamingById { get; } = [];

    public Dictionary<string, ISongMusicAttributes> AttributesById { get; } = [];

    /// <summary>
    /// Implemented explicitly, so that the reader can add to the list while users of the interface
    /// get a read-only type.
    /// </summary>
    IReadOnlyList<ISong> ISongCatalog.Songs => Songs;

    IReadOnlyList<IArtist> ISongCatalog.Artists => Artists;

    public bool Contains(string id) => SongById.ContainsKey(id);
}

internal sealed record SongMusicAttributesImplementation(
    List<string> Chords, IReadOnlyDictionary<string, int>? ChordOccurrences, string? Strum, float Tempo,
    KeySignature? KeySignature, TimeSignature TimeSignature,
    IReadOnlyList<string> Picking) : ISongMusicAttributes;

internal sealed record SongStreamImplementation(
    SongStreamVersion SongStreamVersion, float Speed, int Tempo, string Url, float Margin) : ISongStream;

internal sealed record SongStreamingOptionsImplementation(IReadOnlyList<ISongStream> Streams)
    : ISongStreamingOptions;

internal sealed record SongPublishInfoImplementation(string Uid, string Writers, string? Publisher)
    : ISongPublishInfo;
