/*
 * Answers queries about songs from a catalog in memory, and asks the provider for bars and
 * publishing details on each call. Begin stores the provider and the country code, lets
 * SongCatalogReader parse the JSON that the provider has already loaded, and then announces the
 * result through OnCatalogChanged. The lookups go through the private Catalog and Provider
 * properties, which throw when they are used too early, so Begin has to finish first.
 */
using System.Text.RegularExpressions;
using Orvo.Core.Extensions.Promise;
using Orvo.Music.Strum;
using Orvo.Remoting.Analytics;

namespace Modules.Content.Music;

/// <summary>Loads the catalog once, and keeps it in memory.</summary>
public sealed partial class MusicContentService : IMusicContentService
{
    private const string DefaultTag = "rock";

    private IMusicContentProvider? _provider;
    private string _countryCode = "";
    private SongCatalogImplementation? _catalog;

    public Action<ISongCatalog>? OnCatalogChanged { get; set; }

    /// <summary>
    /// Null until SetCatalog has parsed the catalog, whereas the private Catalog property throws in
    /// that state.
    /// </summary>
    public ISongCatalog? SongCatalog => _catalog;

    private SongCatalogImplementation Catalog =>
        _catalog ?? throw new InvalidOperationException("There is no song catalog yet.");

    private IMusicContentProvider Provider =>
        _provider ?? throw new InvalidOperationException("The service has not begun.");

    [GeneratedRegex(@"\W")]
    private static partial Regex NonWordCharacter { get; }

    public async Task<IMusicContentService> Begin(
        IMusicContentProvider contentProvider, IStrummingProvider strummingProvider, string contryCode)
    {
        Log.Message("ContentService.Begin");
        _provider = contentProvider;
        _countryCode = contryCode;
        await SetCatalog(contentProvider, new(strummingProvider, contryCode));
        return this;
    }

    public ISong SongForId(string id) => Catalog.SongById[id];

    public IArtist ArtistForId(string id) => Catalog.ArtistById[id];

    public ISongMusicAttributes MusicAttributesForSong(ISong song) => Catalog.AttributesById[song.Id];

    public ISongStreamingOptions StreamingOptionsForSong(ISong song) => Catalog.StreamingById[song.Id];

    public Promise<SongStructure> GetSongStructure(ISong song) =>
        Provider.ContentForSong(song.Id).Then(SongStructure.Parse);

    /// <summary>
    /// The id gives the file name, so song 12 loads 12_publishInfo.json. A failed load or
    /// unreadable content becomes null in Catch.
    /// </summary>
    public Promise<ISongPublishInfo?> PublishInfoForSong(ISong song) =>
        Provider.LoadPublishInfo(song.Id + "_publishInfo.json").Then(ReadPublishInfo).Catch(static _ => null);

    public string MainCategoryForSongId(string songId)
    {
        Log.Warning("Somehow this placeholder code got live.");
        var song = SongForId(songId);
        // The categories are sorted by descending priority, so the first match is the most
        // important one. A song without a category gets the title of the first category, which
        // requires that there is at least one.
        return (Catalog.Categories.FirstOrDefault(category => category.Contents.Contains(song))
            ?? Catalog.Categories[0])
            .Title.ToLowerInvariant();
    }

    /// <summary>
    /// A null key finds nothing, but an empty key finds all songs, since every title contains the
    /// empty text.
    /// </summary>
    public List<ISong> SongsWithString(string? key) =>
        key is null ? [] : [.. Catalog.Songs.Where(song => ContainsIgnoringCase(song.Title, key))];

    /// <summary>
    /// Unlike in SongsWithString, an empty key finds nothing here.
    /// </summary>
    public List<IArtist> ArtistsWithString(string? key) =>
        string.IsNullOrEmpty(key) ? [] : [.. Catalog.Artists.Where(artist => ContainsIgnoringCase(artist.Title, key))];

    public List<string> CategoriesForSongId(string songId, bool normalized)
    {
        var tags = SongForId(songId).Tags;
        if (tags.Count == 0)
        {
            Log.Error("[MusicContentService] No tags for song");
            // This is the song's own list, so the default stays in it, and later calls neither log
            // nor add it again.
            tags.Add(DefaultTag);
        }

        // Normalizing splits at slashes and then drops non-word characters, so Pop/Hip-Hop becomes
        // pop and hiphop. Otherwise the caller gets the song's own list, and changes to it change
        // the song.
        return normalized
            ? [.. tags.SelectMany(static tag => tag.Split('/'))
                .Select(static category => NonWordCharacter.Replace(category, "").ToLowerInvariant())]
            : tags;
    }

    private static bool ContainsIgnoringCase(string text, string key) =>
        text.Contains(key, StringComparison.CurrentCultureIgnoreCase);

    private async Task SetCatalog(IMusicContentProvider provider, SongCatalogReader reader)
    {
        if (provider is not { SongCatalog: { } catalog, SongBlacklist: { } blacklist })
            throw new InvalidOperationException("The song catalog and its blacklist have to be loaded first.");
        var performance = Analytics.Performance("setup_song_catalog");
        _catalog = await Task.Run(() =>
            reader.ParseSongCatalog(catalog, blacklist, provider.GenreGroups, provider.CatalogOverlay)).ProcessTask();
        // Raised after the field is set, so that handlers can already query the new catalog.
        OnCatalogChanged?.Invoke(_catalog);
        performance.Realtime();
    }

    /// <summary>Reads the authors and rights. An entry for the learner's country has priority over those for all
    /// countries.</summary>
    private ISongPublishInfo? ReadPublishInfo(JsonNode document)
    {
        Log.Message(document.ToJson());
        string? publisher = null;
        foreach (var copyright in document["copyrights"].Items)
        {
            var locale = copyright["locale"].AsText;
            // With the country DE, a default entry A followed by a DE entry B gives B. If the DE
            // entry comes first, the loop ends before A can replace it. Without a matching entry
            // the publisher stays null.
            if (locale != "default" && locale != _countryCode)
                continue;
            publisher = copyright["copyright"].AsText;
            if (locale == _countryCode)
                break;
        }

        return new SongPublishInfoImplementation(document["uid"].AsText, document["writers"].AsText, publisher);
    }
}
