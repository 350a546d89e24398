/*
 * Turns music/loops.json into two JSON documents that list the loops, and into the products that
 * record them. The book is read once, when the object is made, and both Documents and Recordings
 * work from it. Both name each audio file through PathOf, so that an entry in a document and its
 * recording meet at the same path. Loop builds the product for jams and drums alike.
 */
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.RegularExpressions;
using ContentBuilder.Chords;
using ContentBuilder.Files;
using ContentBuilder.Playing;
using ContentBuilder.Songs;

namespace ContentBuilder.Documents;

/// <summary>Writes and records the loops: jams, and drums for strumming practice. They have neither singer nor
/// ukulele.</summary>
internal sealed partial class LoopBook(string content)
{
    private const string Folder = "loops";

    private const double SecondsOfJam = 60, SecondsOfDrums = 20;

    /// <summary>Lower than for jams, since the encoder raises the peaks of drums most.</summary>
    private const float GainOfDrums = 0.9f;

    /// <summary>Throws an exception if a required value is missing.</summary>
    internal static readonly JsonSerializerOptions Strict = new(JsonSerializerDefaults.Web)
    {
        RespectRequiredConstructorParameters = true, RespectNullableAnnotations = true,
    };

    private readonly Book _book =
        Authored.Read(content, "music/loops.json", static json => JsonSerializer.Deserialize<Book>(json, Strict))
            ?? throw new FormatException("There are no loops.");

    public IEnumerable<(string Path, string Text)> Documents =>
    [
        ($"{Folder}/jams.json", new JsonArray([.. _book.Jams.Select(static jam => new JsonObject
        {
            ["exerciseId"] = jam.Id,
            // The chords stand below the name: without them a jam is a guessing game.
            ["exerciseClips"] = new JsonArray([.. jam.Tracks.Select(static track => new JsonObject
            {
                ["jamClipId"] = $"{track.Name}\n{track.Chords}", ["jamClip"] = PathOf(track.Name),
                ["beats"] = Metre.Parse(track.Metre).Beats, ["tempo"] = track.Tempo,
            })]),
        })]).ToJsonString()),
        ($"{Folder}/backing-tracks.json", new JsonArray([.. _book.Strums.Select(static drums => new JsonObject
        {
            ["backingTrackId"] = drums.Id, ["defaultTempo"] = drums.Tempo, ["backingTrackClip"] = PathOf(drums.Id),
            ["strumIds"] = new JsonArray([.. drums.Strums.Select(static strum => (JsonNode)strum)]),
        })]).ToJsonString()),
    ];

    public IEnumerable<Product> Recordings =>
    [
        .. _book.Jams.SelectMany(static jam => jam.Tracks).Select(static track => Loop(track, SecondsOfJam)),
        // A drum has no chord, so it goes with any, and may be played faster or slower.
        .. _book.Strums.Select(static drums =>
            Loop(new(drums.Id, "C", drums.Metre, drums.Tempo, drums.Band), SecondsOfDrums, GainOfDrums)),
    ];

    [GeneratedRegex("[^a-z]+")]
    private static partial Regex NoLetters { get; }

    /// <summary>
    /// Each run of characters outside a to z becomes one hyphen: "Slow Blues 2" gives
    /// loops/slow-blues-.ogg. Names that differ only in their digits therefore share a file.
    /// </summary>
    private static string PathOf(string name) => $"{Folder}/{NoLetters.Replace(name.ToLowerInvariant(), "-")}.ogg";

    private static Product Loop(JamTrack track, double seconds, float gain = 1)
    {
        Bar empty = new(Metre.Parse(track.Metre), [], []) { Band = track.Band.Split(", ") };
        // Each chord between two spaces fills one bar from its start, so the single "C" of the
        // drums makes a round of one bar.
        Bar[] round =
            [.. track.Chords.Split(' ').Select(chord => empty with { Chords = [(0, ChordName.Parse(chord))] })];
        // A round lasts bars * beats * 60 / tempo seconds. Four bars of 4 beats at tempo 80 take
        // 12 seconds, so a jam of 60 seconds plays them 5 times. Only whole rounds are played, so
        // that the end can lead back to the beginning.
        var times = (int)Math.Round(seconds / (round.Length * empty.Metre.Beats * 60 / track.Tempo));
        return new(PathOf(track.Name), () => Vorbis.File(Play(), isRound: true))
        {
            // The name is left out, as it changes the path and not the sound. The times and the
            // gain are added, since the track does not hold them.
            MadeFrom = $"{track with { Name = "" }} {times} {gain}",
        };

        float[][] Play() =>
        [
            .. Round.Play(round, times, track.Tempo)
                .Select(channel => Array.ConvertAll(channel, wave => gain * wave)),
        ];
    }

    private sealed record Book(Jam[] Jams, Drums[] Strums);

    private sealed record Jam(string Id, JamTrack[] Tracks);

    private sealed record JamTrack(string Name, string Chords, string Metre, double Tempo, string Band);

    private sealed record Drums(string Id, string Metre, double Tempo, string Band, string[] Strums);
}
