/*
 * Loads patterns, genres and songs in the constructor, which fails on a song that can't be read or
 * an id used twice, and then offers them as files to write. Documents gives the JSON texts,
 * withdrawn songs included, and Recordings the sound files of those that aren't withdrawn. The
 * recordings of one song at one speed share a band, made only when the first of them is rendered.
 * WhatIsHeard sums up what a song's recordings are made from.
 */
using System.Text.Json;
using ContentBuilder.Files;
using ContentBuilder.Playing;
using ContentBuilder.Songs;

namespace ContentBuilder.Documents;

/// <summary>Reads all songs, and writes and records their files.</summary>
internal sealed class SongBook
{
    /// <summary>Precedes the number of a strumming pattern in the list of all patterns.</summary>
    private const string Strum = "strum-";

    /// <summary>
    /// Tuples keep their items in fields, which the serializer leaves out by default. Without this,
    /// a change in them wouldn't show in WhatIsHeard.
    /// </summary>
    private static readonly JsonSerializerOptions WithPairs = new() { IncludeFields = true };

    private readonly Dictionary<string, Pattern> _patterns;
    private readonly Genre[] _genres;

    public SongBook(string content)
    {
        _patterns = Authored.Read(content, "music/strumming.json", Pattern.ReadAll);
        _genres = Genre.ReadAll(content);
        // Songs name a pattern without its prefix, so 'strum-8-2' is offered as '8-2', and
        // PatternOf puts the prefix back.
        SongWords words = new(
            [.. _genres.Select(static genre => genre.Title)],
            [.. _patterns.Keys.Select(static id => id[Strum.Length..])]);
        (string File, Score Score)[] songs =
        [
            .. Directory.EnumerateFiles(Path.Combine(content, "songs"), "*.song").Order(StringComparer.Ordinal)
                .Select(static file => (File: Path.GetFileName(file), Text: File.ReadAllText(file)))
                .Select(song => (song.File, ScoreReader.Read(song.Text, song.File, words))),
        ];
        // The id names a song's files in Documents, so two songs with the same one would write to
        // the same paths.
        if (songs.GroupBy(static song => song.Score.Id).FirstOrDefault(static same => same.Count() > 1) is { } twice)
        {
            throw new FormatException(
                $"{string.Join(" and ", twice.Select(static song => song.File))} have the same id, {twice.Key}. " +
                $"The next free one is {songs.Max(static song => song.Score.Id) + 1}.");
        }

        Scores = [.. songs.Select(static song => song.Score).OrderBy(static score => score.Id)];
    }

    public Score[] Scores { get; }

    /// <summary>The recordings of each song at each speed, which a band plays together. The longest come first, so that
    /// none is still being made when all others are done.</summary>
    public IEnumerable<Product[]> Recordings =>
        from score in Scores
        where !score.IsWithdrawn
        from speed in Rendering.All.Select(static rendering => rendering.Speed).Distinct()
        orderby score.End / speed descending
        let band = new Lazy<Band>(() => BandFor(score, speed))
        select Rendering.All.Where(rendering => rendering.Speed == speed).Select(rendering =>
            new Product(rendering.Path(score),
                () => Vorbis.File(band.Value.Play(rendering.Type), remarks: band.Value.Remarks))
            {
                MadeFrom = WhatIsHeard(score),
            }).ToArray();

    public IEnumerable<(string Path, string Text)> Documents =>
    [
        ("songs/catalogue.json", CatalogueDocument.Write(Scores, _genres).ToJsonString()),
        ("pages/genre_carousel.json", Genre.Cards(_genres).ToJsonString()),
        ("songs/blacklist.json", CatalogueDocument.Withdrawn(Scores).ToJsonString()),
        ("songs/overlay.json", CatalogueDocument.Overlay(Scores).ToJsonString()),
        .. Scores.Select(static score => ($"songs/{score.Id}.json", StructureDocument.Write(score).ToJsonString())),
        .. Scores.Select(static score =>
            ($"songs/{score.Id}_publishInfo.json", CatalogueDocument.PublishInfo(score).ToJsonString())),
    ];

    public Band BandFor(Score score, double speed) => new(score, _patterns, speed);

    private static string PatternOf(Bar bar) => Strum + bar.Strum;

    /// <summary>Returns everything that changes the sound of a song. The words don't, as long as each note has
    /// one.</summary>
    private string WhatIsHeard(Score score)
    {
        // New words that keep the notes give the same result. Slurs and notes that aren't sung
        // keep their marks, because they change what is heard.
        var bars = score.Bars.Select(static bar => bar with
        {
            Notes =
                [.. bar.Notes.Select(static note => note.IsSung && !note.IsSlur ? note with { Syllable = "" } : note)],
        });
        // The patterns themselves go in as well, so a change in strumming.json shows although the
        // song only names them.
        var patterns = score.Bars.Select(bar => _patterns[PatternOf(bar)]).Distinct();
        return JsonSerializer.Serialize((score.Tempo, score.Voice, score.Room, bars, patterns), WithPairs);
    }
}
