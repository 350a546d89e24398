/*
 * Serves catalogue documents at the content address, starts the music service on them and checks
 * the songs, artists, categories, streams and publishers it derives. One test serves the packaged
 * songs; the others use the small Catalogue below, mostly through StartServiceWithCatalogue. The
 * documents have to be served before StartService, because the catalogue is read while the service
 * starts, whereas song structures and publisher data are fetched when they are asked for and can
 * be served later.
 */
using Modules.Content.Music;
using Orvo.Music.Strum;
using Orvo.Remoting;
using Orvo.Remoting.Storage;
using Support.Sounds;

namespace Audio.Tests;

/// <summary>Loads songs from downloaded documents, as pages do.</summary>
public sealed class MusicContentTests : ContentTest
{
    /// <summary>
    /// Song 1 is complete, 2 has no title, 30234 has an unknown strum and chord counts instead of a
    /// chord list, and 4 has neither chords nor a structure. Song 5 has an unknown artist but is in
    /// no country's list, so it causes no error.
    /// </summary>
    private const string Catalogue =
        """
        {
          "locales": [{ "DE": ["1", "2"], "US": ["1"] }, { "DE": ["30234", "4"] }],
          "artists": [{ "a": { "name": "Ann" } }],
          "songs": [{
            "1": { "primaryArtist": "a", "title": "Let It", "chords": ["C", "G", "C"],
              "strum": "3-1 ", "bpm": 98, "tags": ["Punk rock"],
              "timeSignatures": ["6/8"], "artist": ["a"], "structureUrl": "one.json", "audio": { "streams": [
                { "speed": 1, "margin": 0.5, "type": "BandFull", "url": "u" },
                { "speed": 0.75, "type": "PracticeFull", "url": "p" },
                { "speed": 1, "type": "PracticeFull", "url": "q" },
                { "speed": 1, "type": "PracticeNoUkuleles", "url": "n" } ] } },
            "2": { "primaryArtist": "a", "timeSignatures": ["4/4"] },
            "30234": { "primaryArtist": "traditional", "title": "Old", "chordCount": { "F": 7 },
              "timeSignatures": ["4/4"], "strum": "9" },
            "4": { "primaryArtist": "traditional", "title": "Silent", "timeSignatures": ["4/4"] },
            "5": { "primaryArtist": "nobody" }
          }],
          "categories": [{ "id": "n", "title": "Fresh", "tags": ["new"], "priority": 40 },
            { "id": "r", "title": "Rock", "tags": ["ROCK"] }]
        }
        """;

    /// <summary>
    /// The provider has to finish loading before the service begins. GetResult is called after
    /// completion, so it doesn't block and rethrows an error from the start.
    /// </summary>
    private IMusicContentService StartService(string country)
    {
        MusicContentFromAssetProvider provider = new(new TestContentConfiguration());
        Wait(provider.Begin());
        StrummingPatternPool strumming = new();
        strumming.Begin(File.ReadAllText(Path.Combine(Folders.Packaged, "music", "strumming.json")));
        var service = new MusicContentService().Begin(provider, strumming, country);
        Host.WaitUntil(() => service.IsCompleted);
        return service.GetAwaiter().GetResult();
    }

    private IMusicContentService StartServiceWithCatalogue(string country)
    {
        Serve("catalogue.json", Catalogue);
        Serve("blacklist.json", """{ "songs": ["2"] }""");
        // Of the three songs tagged here, 2 is withdrawn by the blacklist and 99 isn't in the
        // catalogue, which leaves 4 with the new tag.
        Serve("overlay.json", """{ "tags": { "new": ["4", "2", "99"] } }""");
        return StartService(country);
    }

    /// <summary>Checks that all packaged songs are playable: the recordings fit the bars, and every chord has a
    /// diagram.</summary>
    [Fact]
    public void PackagedSongsAreCompleteAndConsistent()
    {
        foreach (var file in Directory.EnumerateFiles(Path.Combine(Folders.Packaged, "songs"), "*.json"))
            Serve(Path.GetFileName(file), File.ReadAllBytes(file));
        var service = StartService("DE");
        var songs = service.SongCatalog?.Songs ?? [];
        Assert.NotEmpty(songs);
        // Problems in a song's tracks or stream versions are logged and don't stop the start, so
        // the log has to be searched for them.
        Assert.DoesNotContain(Host.Log,
            static line => line.Text.Contains("[track]") || line.Text.Contains("stream version"));
        foreach (var song in songs)
        {
            var attributes = service.MusicAttributesForSong(song);
            var structure = Wait(service.GetSongStructure(song));
            // The clock holds the start of each bar and the end of the last one, hence one entry
            // more than there are bars.
            Assert.Equal(structure.Structure.Length + 1, structure.Clock.Length);
            // The length of the first bar in seconds: 4 beats at a tempo of 120 take 2 seconds.
            Assert.Equal(60 * attributes.TimeSignature.Beats / attributes.Tempo,
                structure.Clock[1] - structure.Clock[0], 0.001);
            // The last bar must be free of chords and lyrics; a time signature is allowed.
            Assert.DoesNotContain(
                structure.Structure[^1].Elements, static e => e.Type != SongStructure.ElementType.TimeSignature);
            // Distinct keeps the order of first appearance, so the attributes must list the chords
            // in the order in which they are first played.
            Assert.Equal(attributes.Chords, structure.Structure.SelectMany(static bar => bar.Elements)
                .Where(static e => e.Type == SongStructure.ElementType.Chord)
                .Select(static e => e.Content ?? "").Distinct());
            Assert.Contains(song, service.ArtistsWithString(song.Artist).SelectMany(static artist => artist.Contents));
            Assert.NotEmpty(song.Categories);
            Assert.NotEqual("", Wait(service.PublishInfoForSong(song))?.Writers);
            foreach (var stream in service.StreamingOptionsForSong(song).Streams)
            {
                Assert.True(
                    File.Exists(Path.Combine(Folders.Packaged, stream.Url[ContentAddress.Length..])), stream.Url);
                if (stream.SongStreamVersion != SongStreamVersion.BandFull)
                    continue;
                // Converts the recording's length without its margin to song time. A recording of
                // 61 seconds with a margin of 1 at speed 1 covers 60, so the clock must end
                // between 58 and 60.
                Assert.InRange((PackagedRecording.GetSeconds(stream.Url[ContentAddress.Length..]) - stream.Margin) * stream.Speed,
                    structure.Clock[^1], structure.Clock[^1] + 2);
                Assert.True(stream.Margin >= 0.1 / stream.Speed);
            }
        }
    }

    [Fact]
    public void ListsTheSongsOfACountryWithoutThoseWithdrawn()
    {
        var service = StartServiceWithCatalogue("DE");
        // DE lists 1, 2, 30234 and 4 in two groups, which are joined in order, and the blacklist
        // removes 2.
        Assert.Equal(["1", "30234", "4"], service.SongCatalog?.Songs.Select(static song => song.Id));
        Assert.Equal(["Ann", "Traditional"], service.SongCatalog?.Artists.Select(static artist => artist.Title));
        Assert.Throws<KeyNotFoundException>(() => service.SongForId("2"));

        var song = service.SongForId("1");
        Assert.Equal(("Ann", "Let It"), (song.Artist, song.Title));
        Assert.Same(song, Assert.Single(service.ArtistForId("a").Contents));
        var attributes = service.MusicAttributesForSong(song);
        Assert.Equal(["C", "G"], attributes.Chords);
        // The trailing blank in the strum "3-1 " is dropped. C appears twice in the chord list,
        // but without a chordCount it counts as 1.
        Assert.Equal(("strum-3-1", 98f, 6, 1),
            (attributes.Strum, attributes.Tempo, attributes.TimeSignature.Beats, attributes.ChordOccurrences?["C"]));
        // The metronome follows the practice recordings.
        Assert.Equal(
            ["BandFull 98", "PracticeFull 74", "PracticeFull 98", "PracticeNoUkukeles 98", "Metronome 74",
            "Metronome 98"],
            service.StreamingOptionsForSong(song).Streams
                .Select(static stream => $"{stream.SongStreamVersion} {stream.Tempo}"));

        var old = service.SongForId("30234");
        // The catalogue's strum "9" is unknown, so the song gets the first pattern and the log
        // names the id that was refused.
        Assert.Equal(("strum-8-1", 7),
            (service.MusicAttributesForSong(old).Strum, service.MusicAttributesForSong(old).ChordOccurrences?["F"]));
        Assert.Contains(Host.Log,
            static line => line.Text.Contains("Invalid strum in song catalog, songId: 30234, strumId: strum-9"));
        // The catalogue contains no dates. Song 4, tagged as new by the overlay, must still come
        // out more than 90 days younger than this one.
        Assert.True(old.CreatedDate < service.SongForId("4").CreatedDate.AddDays(-90));
    }

    /// <summary>
    /// Each replacement breaks song 1 alone. In the fourth, the valid artist precedes the unknown
    /// one, so the song must not stay with Ann after it has been refused.
    /// </summary>
    [Theory]
    [InlineData("\"primaryArtist\": \"a\", \"title\"", "\"primaryArtist\": \"nobody\", \"title\"")]
    [InlineData("[\"6/8\"]", "[\"six\"]")]
    [InlineData("[\"6/8\"]", "6")]
    [InlineData("\"artist\": [\"a\"]", "\"artist\": [\"a\", \"nobody\"]")]
    [InlineData("\"1\"", "\"one\"")]
    public void AnInvalidSongIsSkippedAndTheOthersAreRead(string right, string wrong)
    {
        Serve("catalogue.json", Catalogue.Replace(right, wrong));
        Serve("blacklist.json", "{}");
        Serve("overlay.json", "{}");
        var service = StartService("DE");
        Assert.Equal(["2", "30234", "4"], service.SongCatalog?.Songs.Select(static song => song.Id));
        // Song 2 names Ann as its primary artist but has no artist list, and that alone doesn't
        // place it among her contents.
        Assert.Empty(service.ArtistForId("a").Contents);
        Assert.Single(Host.Log, static line => line.Level == LogLevel.Error && line.Text.StartsWith("Song "));
    }

    [Fact]
    public void CategoriesContainTheSongsWithTheirTags()
    {
        var service = StartServiceWithCatalogue("DE");
        // Rock precedes Fresh, which has a priority of 40, although the catalogue lists it second.
        // The tag "Punk rock" is enough for the category tag "ROCK".
        Assert.Equal(["Rock: 1", "Fresh: 4"], service.SongCatalog?.Categories
            .Select(static category =>
                $"{category.Title}: {string.Join(' ', category.Contents.Select(static s => s.Id))}"));
        Assert.Equal(["punkrock"], service.CategoriesForSongId("1", normalized: true));
        // This song has no tags and is reported as rock, yet the Rock category above doesn't
        // contain it.
        Assert.Equal(["rock"], service.CategoriesForSongId("30234", normalized: false));
        // "Old" contains the letter too; Except removes it, so the test doesn't depend on whether
        // it is found.
        Assert.Equal(["Let It", "Silent"],
            service.SongsWithString("l").Select(static song => song.Title).Except(["Old"]));
        Assert.Empty(service.ArtistsWithString(""));
    }

    /// <summary>
    /// DE has no entry of its own and gets a default one. There are two, and the later, C, wins
    /// over A.
    /// </summary>
    [Theory]
    [InlineData("US", "B")]
    [InlineData("DE", "C")]
    public void ThePublisherDependsOnTheCountry(string country, string publisher)
    {
        var service = StartServiceWithCatalogue(country);
        Serve("1_publishInfo.json",
            """
            { "copyrights": [{ "locale": "default", "copyright": "A" }, { "locale": "US", "copyright": "B" },
            { "locale": "default", "copyright": "C" }] }
            """);
        Assert.Equal(publisher, Wait(service.PublishInfoForSong(service.SongForId("1")))?.Publisher);
    }

    [Fact]
    public void MissingOrBrokenSongDataIsReported()
    {
        var service = StartServiceWithCatalogue("DE");
        Assert.Null(Wait(service.PublishInfoForSong(service.SongForId("1"))));
        Serve("one.json", """{ "bars": [1] }""");
        Assert.IsType<FormatException>(WaitForError(service.GetSongStructure(service.SongForId("1"))));
        // Song 4 has no structureUrl, which is a different error from the malformed bar in song
        // 1's document.
        Assert.IsType<KeyNotFoundException>(WaitForError(service.GetSongStructure(service.SongForId("4"))));
    }

    /// <summary>
    /// Reads everything from one address. The overlay still takes effect although its own provider
    /// is null, and genres.json isn't served with the small catalogue, so the service must start
    /// without it.
    /// </summary>
    private sealed class TestContentConfiguration : IMusicContentBackendConfiguration
    {
        public IAssetProvider SongsGeneratedAssets { get; } = new UrlPrefixAssetProvider(ContentAddress);

        public IAssetProvider CatalogAssets => SongsGeneratedAssets;

        public IAssetProvider? CatalogOverlayAssets => null;

        public string SongCatalogPath => "catalogue.json";

        public string CatalogOverlayPath => "overlay.json";

        public string PublishInfoPath => "";

        public string BlacklistPath => "blacklist.json";

        public string GenreGroupsPath => "genres.json";
    }
}
