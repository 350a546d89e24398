/*
 * Reads the songs and the strumming patterns once, on construction, and offers the recordings and
 * JSON documents that follow from them. Recordings are only described: the sound is made when a
 * product's function is called. Withdrawn songs get no recording, but keep their documents.
 */
using ContentBuilder.Files;

namespace ContentBuilder.Songs;

/// All songs of the folder of authored content, and the files that become of them.
internal sealed class SongBook
{
    private readonly string _patternsText;
    private readonly Dictionary<string, Pattern> _patterns;
    private readonly Dictionary<Score, string> _texts;

    public SongBook(string content)
    {
        _patternsText = File.ReadAllText(Path.Combine(content, "music", "strumming.json"));
        _patterns = Pattern.ReadAll(_patternsText);
        _texts = Directory.EnumerateFiles(Path.Combine(content, "songs"), "*.song")
            .Select(static file => (Text: File.ReadAllText(file), Name: Path.GetFileName(file)))
            .ToDictionary(static file => ScoreReader.Read(file.Text, file.Name), static file => file.Text);
    }

    /// <summary>
    /// Sorted, since the order in which a folder lists its files is not guaranteed.
    /// </summary>
    public Score[] Scores => [.. _texts.Keys.OrderBy(static score => score.Id)];

    /// <summary>
    /// The renderings of one song at one speed share a lazy Band, so each enumeration builds it at
    /// most once, and not at all if none of them is made.
    /// </summary>
    public IEnumerable<Product> Recordings =>
        from score in Scores
        where !score.IsWithdrawn
        from speed in Rendering.All.Select(static rendering => rendering.Speed).Distinct()
        let band = new Lazy<Band>(() => BandFor(score, speed))
        from rendering in Rendering.All
        where rendering.Speed == speed
        select new Product(rendering.Path(score), () => Vorbis.File(band.Value.Play(rendering.Type)))
        {
            // Both sources count, so a change to the patterns alters this text for every song.
            MadeFrom = _texts[score] + _patternsText,
        };

    public Band BandFor(Score score, double speed) => new(score, _patterns["strum-" + score.Strum], speed);

    public IEnumerable<(string Path, string Text)> Documents =>
    [
        ("songs/catalogue.json", CatalogueDocument.Write(Scores).ToJsonString()),
        ("songs/blacklist.json", CatalogueDocument.Withdrawn(Scores).ToJsonString()),
        ("songs/overlay.json", CatalogueDocument.Overlay(Scores).ToJsonString()),
        .. Scores.Select(static score => ($"songs/{score.Id}.json", StructureDocument.Write(score).ToJsonString())),
        .. Scores.Select(static score =>
            ($"songs/{score.Id}_publishInfo.json", CatalogueDocument.PublishInfo(score).ToJsonString())),
    ];
}
