/*
 * Builds a synthetic song catalogue, serves it to the page from a temporary file, and prints the
 * worst frame while a learner types, clears, lists all songs and scrolls. Print writes the file
 * first, because the request handler opens it when the page asks for it, and deletes it only after
 * the last measurement. The songs are derived from their ids alone, so each run with the same
 * count searches the same data. Measure steps the host and times its frames for each action.
 */
namespace Figures;

/// <summary>Measures typing, clearing and scrolling on the song page with a large catalogue. Goal: 16 ms per key.
/// Arguments: [songs]</summary>
internal static class SongSearchFigures
{
    private const int FirstId = 1000;
    private const int Artists = 500;
    private const int Countries = 249;

    private static readonly string[] Chords = ["C", "G7", "F", "Am", "Dm", "G", "Em", "A7", "D7", "Bb"];
    private static readonly string[] Genres = ["Pop", "Rock", "Country", "Hawaiian"];

    private static readonly string[] Words =
        ["Lantern", "Harbour", "Evening", "Paper", "River", "Porch", "Slow", "Golden", "Winter", "Little"];

    public static void Print(string[] args)
    {
        var catalogue = WriteCatalogue(args.Length > 0 ? int.Parse(args[0]) : 10_000);
        using HeadlessHost host = new();
        // A stream from the file keeps the text of the catalogue out of the managed heap that is
        // printed later.
        using var cloud = PagesFigures.Open(host, request => Task.FromResult(
            request.RequestUri?.AbsolutePath.EndsWith("catalogue.json") == true
                ? new HttpResponseMessage { Content = new StreamContent(File.OpenRead(catalogue)) }
                : null));
        RouterSingleton.PushUrl("play/?m=minimized");
        host.StepUntil(() => host.Stage.Scenes.Find("Song card") is not null);
        Console.WriteLine($"{"",-20}{"worst",8}  ms a frame, of 3 rounds");
        // Round 0 does the same work without printing, so that first-time costs stay out of the
        // three printed rounds.
        for (var round = 0; round < 4; round++)
        {
            host.Click("Songs, artists, chords");
            // These keys begin titles such as that of id 1043, "Paper River Lantern 1043", so the
            // list narrows with matches left.
            foreach (var key in "paper riv")
            {
                host.Stage.Keys.PostText($"{key}");
                Measure($"Type '{key}'", 60, round > 0);
            }

            host.Click("close");
            Measure("Clear", 60, round > 0);
            RouterSingleton.PushUrl("play/?m=minimized");
            Measure("All songs", 60, round > 0);
        }

        // The forced collection leaves only what is still reachable in the figure.
        Console.WriteLine($"Managed heap: {GC.GetTotalMemory(forceFullCollection: true) / 1e6:0} MB");
        var view = host.Find("List").Get<ScrollView>();
        Measure("Scroll", 600, true, () => view?.Content.Position += new Vector2(0, 40));
        File.Delete(catalogue);

        // Keeps the worst frame rather than a mean, since a single slow one is what a learner
        // notices. An action passed in is timed with its frame. Only this thread's processor time
        // counts, so neither the pause nor work on other threads adds to it.
        void Measure(string name, int frames, bool isWarm, Action? act = null)
        {
            var worst = 0.0;
            for (var i = 0; i < frames; i++)
            {
                var start = ThreadTime.Milliseconds;
                act?.Invoke();
                host.Step();
                worst = Math.Max(worst, ThreadTime.Milliseconds - start);
                // The search runs beside.
                Thread.Sleep(5);
            }

            if (isWarm)
                Console.WriteLine($"{name,-20}{worst,8:0.0}");
        }
    }

    /// <summary>Writes the catalogue to a file, so that it isn't kept in memory.</summary>
    private static string WriteCatalogue(int count)
    {
        var file = Path.GetTempFileName();
        File.WriteAllText(file, Catalogue(count).ToJson());
        return file;
    }

    /// <summary>
    /// With 10,000 songs the ids are 1000 to 10999, and each of the 500 artists gets 20 of them.
    /// Each country lists all ids, about 2.5 million entries in total, which makes up most of the
    /// file. Country keys stay distinct: 0 gives "AD" and 248 gives "JR".
    /// </summary>
    private static JsonNode Catalogue(int count)
    {
        var ids = Enumerable.Range(FirstId, count).ToArray();
        var all = Ids(ids);
        return JsonNode.Object(
            ("locales", JsonNode.Array(Enumerable.Range(0, Countries).Select(country => JsonNode.Object(
                ($"{(char)('A' + country / 26)}{(char)('A' + (country + 3) % 26)}", all))))),
            ("artists", JsonNode.Array(Enumerable.Range(0, Artists).Select(artist => JsonNode.Object(($"{artist}",
                JsonNode.Object(
                    ("name", $"{Words[artist % 10]} {artist}"),
                    ("songs", Ids(ids.Where(id => id % Artists == artist))))))))),
            ("songs", JsonNode.Array(ids.Select(static id => JsonNode.Object(($"{id}", Song(id)))))),
            ("categories", JsonNode.Array(Genres.Select(static genre => JsonNode.Object(
                ("id", genre), ("title", genre), ("tags", JsonNode.Array(genre.ToLowerInvariant())))))));

        static JsonNode Ids(IEnumerable<int> ids) => JsonNode.Array(ids.Select(static id => (JsonNode)$"{id}"));
    }

    /// <summary>
    /// Id 1234 becomes "River Paper Evening 1234" by artist 234, with the chords Dm and A7 and the
    /// genre Country. The id in the title keeps titles unique, and the offset of 3 keeps the two
    /// chords different.
    /// </summary>
    private static JsonNode Song(int id)
    {
        var (first, second) = (Chords[id % 10], Chords[(id + 3) % 10]);
        return JsonNode.Object(
            ("primaryArtist", $"{id % Artists}"), ("artist", JsonNode.Array($"{id % Artists}")),
            ("title", $"{Words[id % 10]} {Words[id / 10 % 10]} {Words[id / 100 % 10]} {id}"),
            ("chords", JsonNode.Array(first, second)), ("chordCount", JsonNode.Object((first, 5), (second, 3))),
            ("bpm", 90), ("strum", "8-4"), ("tags", JsonNode.Array(Genres[id % 4])),
            ("timeSignatures", JsonNode.Array("4/4")), ("structureUrl", "101.json"),
            ("audio", JsonNode.Object(("streams", JsonNode.Array(JsonNode.Object(
                ("speed", 1), ("margin", 0.25), ("type", "BandFull"),
                ("url", "https://content.tirro.example/songs/101/BandFull-100.ogg")))))));
    }
}
