/*
 * Builds the JSON that describes the songs, as objects in memory; SongBook turns them into text.
 * Write lists the scores under each country, describes each one through Song, and adds the fixed
 * categories. Song names one audio stream for each Rendering and the song's structure document. A
 * withdrawn score is listed like any other here.
 */
using System.Text.Json.Nodes;

namespace ContentBuilder.Songs;

/// The list of all songs. They may be played everywhere.
internal static class CatalogueDocument
{
    private const string Host = "https://content.tirro.example/";

    /// <summary>
    /// The codes are split at single spaces, so each piece of text but the last must end with one;
    /// otherwise two codes would merge into one key.
    /// </summary>
    private const string Countries =
        "AD AE AF AG AI AL AM AO AQ AR AS AT AU AW AX AZ BA BB BD BE BF BG BH BI BJ BL BM BN BO BQ BR BS BT BV " +
        "BW BY BZ CA CC CD CF CG CH CI CK CL CM CN CO CR CU CV CW CX CY CZ DE DJ DK DM DO DZ EC EE EG EH ER ES " +
        "ET FI FJ FK FM FO FR GA GB GD GE GF GG GH GI GL GM GN GP GQ GR GS GT GU GW GY HK HM HN HR HT HU ID IE " +
        "IL IM IN IO IQ IR IS IT JE JM JO JP KE KG KH KI KM KN KP KR KW KY KZ LA LB LC LI LK LR LS LT LU LV LY " +
        "MA MC MD ME MF MG MH MK ML MM MN MO MP MQ MR MS MT MU MV MW MX MY MZ NA NC NE NF NG NI NL NO NP NR NU " +
        "NZ OM PA PE PF PG PH PK PL PM PN PR PS PT PW PY QA RE RO RS RU RW SA SB SC SD SE SG SH SI SJ SK SL SM " +
        "SN SO SR SS ST SV SX SY SZ TC TD TF TG TH TJ TK TL TM TN TO TR TT TV TW TZ UA UG UM US UY UZ VA VC VE " +
        "VG VI VN VU WF WS YE YT ZA ZM ZW";

    private static readonly (string Id, string Title)[] Categories =
        [("folk", "Folk"), ("jazz", "Jazz"), ("singalong", "Singalong")];

    public static JsonObject Write(IReadOnlyCollection<Score> scores) => new()
    {
        ["timestamp"] = 0,
        ["locales"] = new JsonArray([.. Countries.Split(' ').Select(country =>
            new JsonObject { [country] = new JsonArray([.. scores.Select(IdOf)]) })]),
        ["artists"] = new JsonArray(),
        ["songs"] = new JsonArray([.. scores.Select(static score => new JsonObject { [$"{score.Id}"] = Song(score) })]),
        ["categories"] = new JsonArray([.. Categories.Select(static category => new JsonObject
        {
            ["id"] = category.Id, ["title"] = category.Title, ["tags"] = new JsonArray(category.Id),
        })]),
    };

    public static JsonObject PublishInfo(Score score) => new()
    {
        ["uid"] = $"{score.Id}", ["writers"] = score.Writers, ["copyrights"] = new JsonArray(),
    };

    /// <summary>
    /// Makes a new node at each call, since a JsonNode can have only one parent and the id is
    /// listed under every country.
    /// </summary>
    private static JsonNode IdOf(Score score) => $"{score.Id}";

    private static JsonObject Song(Score score)
    {
        // Counts the entries of chords, not bars: a bar with C and one with F and C give C 2 and F
        // 1. Grouping also makes the names unique, as the keys of chordCount must be, and keeps
        // them in order of first use.
        var chords = score.Bars.SelectMany(static bar => bar.Chords).GroupBy(static chord => chord.Name.ToString())
            .ToArray();
        // A stream's address joins Host, which ends in a slash, and the rendering's path;
        // structureUrl is only a file name, that of the document which SongBook puts beside the
        // catalogue.
        return new()
        {
            ["primaryArtist"] = "Traditional", ["title"] = score.Title,
            ["chords"] = new JsonArray([.. chords.Select(static chord => (JsonNode)chord.Key)]),
            ["chordCount"] = new JsonObject(
                chords.Select(static chord => KeyValuePair.Create(chord.Key, (JsonNode?)chord.Count()))),
            ["strum"] = score.Strum, ["bpm"] = score.Tempo,
            ["tags"] = new JsonArray([.. score.Tags.Select(static tag => (JsonNode)tag)]),
            ["timeSignatures"] = new JsonArray(score.Metre),
            ["audio"] = new JsonObject
            {
                ["streams"] = new JsonArray([.. Rendering.All.Select(rendering => new JsonObject
                {
                    ["speed"] = rendering.Speed, ["margin"] = Rendering.Margin, ["type"] = rendering.Type,
                    ["url"] = Host + rendering.Path(score),
                })]),
            },
            ["artist"] = new JsonArray("Traditional"), ["structureUrl"] = $"{score.Id}.json",
        };
    }
}
