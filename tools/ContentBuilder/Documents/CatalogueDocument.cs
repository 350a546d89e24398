/*
 * Turns scores and genres into the JSON of a song catalogue, with separate objects for withdrawn
 * songs, new songs and publishing details. Within the catalogue, countries and artists refer to
 * songs by id, and the details of a song stand once under its id. The methods keep no state and
 * build new nodes on each call, because a JSON node can have only one parent.
 */
using System.Text.Json.Nodes;
using ContentBuilder.Playing;
using ContentBuilder.Songs;

namespace ContentBuilder.Documents;

/// <summary>Writes the catalogue of all songs, which may be played in all countries.</summary>
internal static class CatalogueDocument
{
    /// <summary>
    /// Put directly before the path of a rendering, so it has to keep its final slash.
    /// </summary>
    private const string Host = "https://content.tirro.example/";

    /// <summary>
    /// Split at single spaces, so each line except the last must end with one. Without it, two
    /// codes would merge, such as "BTBW", and a doubled space would add a country with an empty
    /// name.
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

    /// <summary>The second artist of every song, since all tunes are traditional.</summary>
    private const string Traditional = "Traditional";

    /// <summary>
    /// Each country gets the ids of all scores, including withdrawn ones, which Withdrawn lists
    /// separately. Grouping all scores under one constant key gives the artist entry that covers
    /// every song. With no scores there is no such group, and Single throws.
    /// </summary>
    public static JsonObject Write(IReadOnlyCollection<Score> scores, IEnumerable<Genre> genres) => new()
    {
        ["timestamp"] = 0,
        ["locales"] = new JsonArray([.. Countries.Split(' ').Select(country =>
            new JsonObject { [country] = new JsonArray([.. scores.Select(IdOf)]) })]),
        ["artists"] = new JsonArray([.. scores.GroupBy(static score => score.Artist)
            .Append(scores.GroupBy(static _ => Traditional).Single()).Select(Artist)]),
        ["songs"] = new JsonArray([.. scores.Select(static score => new JsonObject { [$"{score.Id}"] = Song(score) })]),
        ["categories"] = new JsonArray([.. genres.Select(static genre => new JsonObject
        {
            ["id"] = genre.Tag, ["title"] = genre.Title, ["tags"] = new JsonArray(genre.Tag),
        })]),
    };

    public static JsonObject Withdrawn(IEnumerable<Score> scores) => new()
    {
        ["songs"] = new JsonArray([.. scores.Where(static score => score.IsWithdrawn).Select(IdOf)]),
    };

    /// <summary>Writes the tags that can change without a new catalogue.</summary>
    public static JsonObject Overlay(IEnumerable<Score> scores) => new()
    {
        ["tags"] = new JsonObject
        {
            ["new"] = new JsonArray([.. scores.Where(static score => score.IsNew).Select(IdOf)]),
        },
    };

    public static JsonObject PublishInfo(Score score) => new()
    {
        ["uid"] = $"{score.Id}", ["writers"] = score.Writers,
        ["copyrights"] = new JsonArray([.. score.Copyrights.Select(static copyright =>
            new JsonObject { ["locale"] = copyright.Country, ["copyright"] = copyright.Text })]),
    };

    /// <summary>
    /// Has to create a node on each call: adding one that already has a parent to another array
    /// throws, and the same id goes into many lists.
    /// </summary>
    private static JsonNode IdOf(Score score) => $"{score.Id}";

    /// <summary>
    /// The key of the group serves as both the property name and the displayed name. Songs keep the
    /// order of the scores.
    /// </summary>
    private static JsonObject Artist(IGrouping<string, Score> songs) => new()
    {
        [songs.Key] = new JsonObject { ["name"] = songs.Key, ["songs"] = new JsonArray([.. songs.Select(IdOf)]) },
    };

    private static JsonObject Song(Score score)
    {
        // Groups keep the order in which chords first appear, and count entries in bars, not their
        // duration. Bars with C, G and then C give the chords C, G and the counts 2 and 1. The
        // array is kept because it is read twice.
        var chords = score.Bars.SelectMany(static bar => bar.Chords).GroupBy(static chord => chord.Name.ToString())
            .ToArray();
        // The picking comes from the first bar alone, so a score needs at least one bar. Each
        // picked number is an index into "GCEA", from 0 for G to 3 for A, and any other number
        // throws. The two names under "artist" have to match the keys that Artist writes.
        return new()
        {
            ["primaryArtist"] = score.Artist, ["title"] = score.Title,
            ["chords"] = new JsonArray([.. chords.Select(static chord => (JsonNode)chord.Key)]),
            ["chordCount"] = new JsonObject(
                chords.Select(static chord => KeyValuePair.Create(chord.Key, (JsonNode?)chord.Count()))),
            ["strum"] = score.Strum, ["bpm"] = score.Tempo,
            ["picking"] = new JsonArray(
                [.. score.Bars[0].Picked.Select(static picked => (JsonNode)$"{"GCEA"[picked]}")]),
            ["tags"] = new JsonArray([.. score.Tags.Select(static tag => (JsonNode)tag)]),
            ["timeSignatures"] = new JsonArray([.. score.Bars.Select(static bar => bar.Metre).Distinct()
                .Select(static metre => (JsonNode)$"{metre}")]),
            ["audio"] = new JsonObject
            {
                ["streams"] = new JsonArray([.. Rendering.All.Select(rendering => new JsonObject
                {
                    ["speed"] = rendering.Speed, ["margin"] = Rendering.Margin, ["type"] = rendering.Type,
                    ["url"] = Host + rendering.Path(score),
                })]),
            },
            ["artist"] = new JsonArray(score.Artist, Traditional), ["structureUrl"] = $"{score.Id}.json",
        };
    }
}
