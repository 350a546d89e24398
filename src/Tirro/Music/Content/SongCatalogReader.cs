/*
 * Turns the catalog's JSON into a SongCatalogImplementation for one country. ParseSongCatalog
 * first determines which songs are offered, then reads artists, songs, overlay tags and
 * categories, in that order, because each step looks up or matches what earlier ones stored. A
 * song that can't be read is logged and left out, whereas a malformed list outside the songs makes
 * the whole parse fail. The small helpers at the end enforce the expected JSON shapes, and their
 * exceptions drive this error handling.
 */
using System.Globalization;
using Orvo.Music;
using Orvo.Music.Strum;

namespace Modules.Content.Music;

/// <summary>Reads the catalog of the songs that are available in the learner's country.</summary>
internal sealed class SongCatalogReader(IStrummingProvider strumming, string countryCode)
{
    private const string FallbackStrumId = "strum-8-1";
    private const string NewTag = "new";
    private const float DefaultPriority = 50;

    /// <summary>
    /// Puts ordinary songs well before those with the overlay's new tag, which are dated from
    /// yesterday on.
    /// </summary>
    private static readonly TimeSpan AssumedSongAge = TimeSpan.FromDays(100);

    /// <summary>
    /// Both ids lead to one shared artist, and the first is also its title.
    /// </summary>
    private static readonly string[] TraditionalArtistIds = ["Traditional", "traditional"];

    /// <summary>
    /// The keys are the stream types in the JSON and have to match in case. ReadStream treats other
    /// types as BandFull.
    /// </summary>
    private static readonly Dictionary<string, SongStreamVersion> StreamVersions = new()
    {
        ["BandFull"] = SongStreamVersion.BandFull, ["BandNoVocals"] = SongStreamVersion.BandNoVocals,
        ["PracticeFull"] = SongStreamVersion.PracticeFull, ["PracticeNoGuitars"] = SongStreamVersion.PracticeNoGuitars,
        ["PracticeNoUkuleles"] = SongStreamVersion.PracticeNoUkukeles, ["Metronome"] = SongStreamVersion.Metronome,
    };

    public SongCatalogImplementation ParseSongCatalog(
        JsonNode catalogJson, JsonNode blacklistJson, JsonNode? genreGroups, JsonNode? catalogOverlay)
    {
        SongCatalogImplementation catalog = new();
        var withdrawn = GetTexts(blacklistJson["songs"]).ToHashSet();
        // The country code has to match a locale's key exactly. The song ids of all matching
        // locales are combined, and withdrawn ones are removed. A country without a locale gets a
        // catalog without songs, which is not treated as an error.
        var offered = GetAllMembers(catalogJson["locales"]).Where(locale => locale.Key == countryCode)
            .SelectMany(static locale => GetTexts(locale.Value)).Except(withdrawn).ToHashSet();
        if (offered.Count > 0)
            Log.Message("Locale found");
        foreach (var (id, artist) in GetAllMembers(catalogJson["artists"]))
        {
            ArtistImplementation implementation = new(artist["name"].AsText);
            catalog.Artists.Add(implementation);
            catalog.ArtistById[id] = implementation;
        }

        // Added after the catalog's artists, so it takes over these ids even if the catalog has
        // entries for them. Songs that name either id can then be resolved.
        ArtistImplementation traditional = new(TraditionalArtistIds[0]);
        catalog.Artists.Add(traditional);
        foreach (var id in TraditionalArtistIds)
            catalog.ArtistById[id] = traditional;

        var baseDate = DateTime.Now - AssumedSongAge;
        // Made a list so that the number of offered songs can be compared with the number that
        // could be read.
        var songs = GetAllMembers(catalogJson["songs"]).Where(song => offered.Contains(song.Key)).ToList();
        foreach (var (id, song) in songs)
            ReadOrLog(id, () => AddSong(catalog, id, song, baseDate));
        // An empty catalog is an error, so that the learner gets a message, and it is loaded again later.
        if (songs.Count > 0 && catalog.Songs.Count == 0)
            throw new FormatException("None of the songs can be read.");
        // The tags have to be complete before SetCategories runs, since it matches songs by their
        // tags.
        if (catalogOverlay is not null)
            AddTags(catalog, catalogOverlay);
        catalog.Categories = SetCategories(genreGroups ?? catalogJson, catalog.Songs);
        return catalog;
    }

    private void AddSong(SongCatalogImplementation catalog, string id, JsonNode entry, DateTime baseDate)
    {
        // The catalog has no dates, but later songs have higher ids.
        var idNumber = long.Parse(id.Length > 4 ? id[^4..] : id, NumberStyles.None, CultureInfo.InvariantCulture);
        // Only the last four digits count for the date: id 1234567 is dated 4567 milliseconds
        // after the base date. A non-digit among them, or an unknown primary artist, throws, and
        // the song is left out.
        SongImplementation song = new(
            id, entry["title"].AsText, catalog.ArtistById[entry["primaryArtist"].AsText],
            baseDate.AddMilliseconds(idNumber));
        song.Tags.AddRange(GetTexts(entry["tags"]));

        // Duplicates are removed because the dictionary below would throw on a repeated key.
        List<string> chords = [.. GetTexts(entry["chords"]).Distinct()];
        // Without an object of counts, each chord counts as occurring once.
        var counts = entry["chordCount"].Kind == JsonKind.Object
            ? entry["chordCount"].Members.ToDictionary(static count => count.Key, static count => count.Value.AsInt)
            : chords.ToDictionary(static chord => chord, static _ => 1);
        // Only the first time signature is used, and a song without one is rejected.
        var metre = GetTexts(entry["timeSignatures"]).FirstOrDefault()
            ?? throw new FormatException($"Song {id} has no time signature.");
        var tempo = entry["bpm"].AsFloat;
        // The catalog doesn't give the key, so it is C major.
        SongMusicAttributesImplementation attributes = new(
            chords, counts, ValidateStrum(id, entry["strum"].AsText), tempo, new KeySignature(0, ModeType.Major),
            new TimeSignature(metre), [.. GetTexts(entry["picking"])]);
        List<ISongStream> streams =
            [.. GetItems(entry["audio"]["streams"]).Select(stream => ReadStream(stream, tempo))];
        // Needs the finished list, since it copies from the recordings already in it.
        AddMetronomeStream(streams);
        // Resolved before anything is stored, so that an unknown artist rejects the song without
        // leaving parts of it in the catalog.
        List<ArtistImplementation> artists =
            [.. GetTexts(entry["artist"]).Select(artist => catalog.ArtistById[artist])];

        // Added only now that everything could be read.
        catalog.AttributesById[id] = attributes;
        catalog.StreamingById[id] = new SongStreamingOptionsImplementation(streams);
        catalog.SongById[id] = song;
        artists.ForEach(artist => artist.Contents.Add(song));
        catalog.Songs.Add(song);
    }

    /// <summary>
    /// Prefixes the name, so 8-1 becomes strum-8-1, and returns it if the provider knows it. An
    /// empty name, a null result or an exception from the provider leads to the fallback, so a bad
    /// pattern doesn't cost the learner the song.
    /// </summary>
    private string ValidateStrum(string songId, string name)
    {
        var strum = name.Length > 0 ? ("strum-" + name).Trim() : null;
        try
        {
            if (strum is not null && strumming.StrummingForId(strum) is not null)
                return strum;
        }
        catch (Exception error)
        {
            Log.Message(error.Message);
        }

        Log.Warning($"[track] Invalid strum in song catalog, songId: {songId}, strumId: {strum}");
        return FallbackStrumId;
    }

    private static SongStreamImplementation ReadStream(JsonNode stream, float tempo)
    {
        var type = stream["type"].AsText;
        var speed = stream["speed"].AsFloat;
        if (!StreamVersions.TryGetValue(type, out var version))
        {
            Log.Error("No stream version found for id: " + type);
            version = SongStreamVersion.BandFull;
        }

        // The tempo of the recording is rounded to whole beats, with halves going to the even
        // number: speed 0.5 at 125 beats per minute is 62.5 and gives 62.
        return new(version, speed, (int)MathF.Round(speed * tempo), stream["url"].AsText, stream["margin"].AsFloat);
    }

    /// <summary>Adds the metronome, with the speeds of the practice recordings.</summary>
    private static void AddMetronomeStream(List<ISongStream> streams)
    {
        // FindIndex returns -1 if there is no PracticeFull recording, and the maximum turns that
        // into the first stream.
        var first = Math.Max(0,
            streams.FindIndex(static stream => stream.SongStreamVersion == SongStreamVersion.PracticeFull));
        // Copies the unbroken run of streams with the same version. BandFull, PracticeFull at 0.5,
        // PracticeFull at 1 and PracticeNoGuitars give two metronome streams, at 0.5 and 1. An
        // empty list adds nothing, as the index is then never read. The new streams are collected
        // before AddRange starts, so the list isn't changed while it is enumerated.
        streams.AddRange([
            .. streams.Skip(first).TakeWhile(stream => stream.SongStreamVersion == streams[first].SongStreamVersion)
                .Select(static stream => new SongStreamImplementation(
                    SongStreamVersion.Metronome, stream.Speed, stream.Tempo, stream.Url, stream.Margin)),
        ]);
    }

    private static void AddTags(SongCatalogImplementation catalog, JsonNode overlay)
    {
        var yesterday = DateTime.Now.AddDays(-1);
        foreach (var (tag, songs) in overlay["tags"].Members)
        {
            foreach (var id in GetTexts(songs))
            {
                // The overlay may name songs that aren't offered in this country or couldn't be
                // read.
                if (!catalog.SongById.TryGetValue(id, out var song))
                    continue;
                song.Tags.Add(tag);
                if (tag == NewTag)
                {
                    // The whole id counts as seconds here, so song 3600 is dated one hour after
                    // this time yesterday. If the id isn't a number, the song keeps its tag and
                    // its earlier date.
                    ReadOrLog(id, () => song.CreatedDate = yesterday.AddSeconds(
                        long.Parse(id, NumberStyles.None, CultureInfo.InvariantCulture)));
                }
            }
        }
    }

    /// <summary>Creates the categories. A song belongs to a category if one of its tags contains a tag of the
    /// category.</summary>
    private static IReadOnlyList<ISongCategory> SetCategories(JsonNode json, List<SongImplementation> songs)
    {
        List<SongCategoryImplementation> categories = [];
        // Entries without a priority count as 50, so priorities 80, none and 20 keep that order.
        // Equal priorities stay in file order, because the sort is stable. MainCategoryForSongId
        // relies on this order.
        foreach (var entry in GetItems(json["categories"]).OrderByDescending(
            static category => category.Has("priority") ? category["priority"].AsFloat : DefaultPriority))
        {
            // A category is published unless the JSON says otherwise; a missing or null value
            // counts as true.
            SongCategoryImplementation category = new(entry["id"].AsText, entry["title"].AsText)
            {
                Published = entry["published"] is not { Exists: true, IsNull: false } published || published.AsBool,
            };
            string[] tags = [.. GetTexts(entry["tags"])];
            foreach (var song in songs)
            {
                // The song's tag has to contain the category's tag, not the reverse: Indie Rock
                // matches rock, but rock doesn't match Indie Rock. A category without tags stays
                // empty.
                if (!song.Tags.Exists(tag =>
                    Array.Exists(tags, part => tag.Contains(part, StringComparison.OrdinalIgnoreCase))))
                {
                    continue;
                }

                category.Contents.Add(song);
                song.Categories.Add(category.Title);
            }

            categories.Add(category);
        }

        return categories;
    }

    /// <summary>Runs an action that reads a song. An error is only logged, so that the other songs are still
    /// available.</summary>
    private static void ReadOrLog(string id, Action read)
    {
        try
        {
            read();
        }
        catch (Exception error)
        {
            Log.Error($"Song {id} of the catalog can't be read: {error.Message}");
        }
    }

    /// <summary>Returns the members of all objects in a list.</summary>
    private static IEnumerable<KeyValuePair<string, JsonNode>> GetAllMembers(JsonNode list) =>
        GetItems(list).SelectMany(static entry => entry.Kind == JsonKind.Object
            ? entry.Members : throw new FormatException("An entry of the song catalog is not an object."));

    private static IEnumerable<string> GetTexts(JsonNode list) => GetItems(list).Select(static text => text.AsText);

    /// <summary>
    /// A missing or null list is accepted, but any other value that isn't an array throws. Inside
    /// AddSong that costs one song, while in the locales, artists or categories it ends the whole
    /// parse.
    /// </summary>
    private static IEnumerable<JsonNode> GetItems(JsonNode list) =>
        list.Kind is JsonKind.Array or JsonKind.Missing or JsonKind.Null
        ? list.Items : throw new FormatException("The song catalog has a value where a list belongs.");
}
