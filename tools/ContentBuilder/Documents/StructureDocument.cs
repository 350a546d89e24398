using System.Text.Json.Nodes;
using ContentBuilder.Songs;

namespace ContentBuilder.Documents;

/// <summary>Writes the bars of a song: when each begins, and the positions of its chords and lyrics, as fractions of
/// the bar.</summary>
internal static class StructureDocument
{
    /// <summary>Stands for the first notes of a song without words, so that nobody waits for them.</summary>
    private const string WithoutWords = "Without words: sing the ones you know";

    public static JsonObject Write(Score score)
    {
        var clock = Enumerable.Range(0, score.Bars.Length + 2)
            .Select(bar => (JsonNode)Math.Round(score.Second(bar), 4));
        JsonArray bars = [new JsonObject { ["events"] = new JsonArray(new JsonObject { ["type"] = "countIn" }) }];
        var word = 0;
        var goesOn = false;
        foreach (var bar in score.Bars.Skip(1))
        {
            var events = EventsWithMetre(bar);
            foreach (var (at, chord) in bar.Chords)
            {
                events.Add(new JsonObject
                {
                    ["type"] = "chord", ["position"] = Share(at), ["name"] = chord.ToString(),
                });
            }

            var lyrics = Lyrics(bar);
            if (word == 0 && lyrics is [{ Text: ScoreReader.Hummed } first, ..])
                lyrics = [first with { Text = WithoutWords }];
            foreach (var lyric in lyrics)
            {
                word += goesOn ? 0 : 1;
                goesOn = lyric.Text[^1] == '-';
                events.Add(new JsonObject
                {
                    ["type"] = "lyric", ["start"] = Share(lyric.Start), ["duration"] = Share(lyric.End - lyric.Start),
                    ["wordId"] = word, ["text"] = lyric.Text.TrimEnd('-'),
                });
            }

            bars.Add(new JsonObject { ["events"] = events });

            double Share(double beats) => Math.Round(beats / bar.Metre.Beats, 5);
        }

        bars.Add(new JsonObject { ["events"] = EventsWithMetre(score.Bars[^1]) });
        return new() { ["clock"] = new JsonArray([.. clock]), ["bars"] = bars };

        // Readers go back to the song's own metre after each bar.
        JsonArray EventsWithMetre(Bar bar) => bar.Metre == score.Metre ? [] :
        [
            new JsonObject
            {
                ["type"] = "meta",
                ["content"] = new JsonObject { ["type"] = "timeSignature", ["meter"] = $"{bar.Metre}" },
            },
        ];
    }

    /// <summary>Returns the lyrics of a bar. The syllables of a word are joined.</summary>
    private static List<(double Start, double End, string Text)> Lyrics(Bar bar)
    {
        List<(double Start, double End, string Text)> lyrics = [];
        foreach (var note in bar.Notes.Where(static note => note.IsSung))
        {
            var end = note.At + note.Beats;
            if (lyrics.Count == 0 || (!note.IsSlur && lyrics[^1].Text[^1] != '-'))
            {
                if (!note.IsSlur)
                    lyrics.Add((note.At, end, note.Syllable));
                continue;
            }

            var (start, _, text) = lyrics[^1];
            lyrics[^1] = (start, end, note.IsSlur ? text : text[..^1] + note.Syllable);
        }

        return lyrics;
    }
}
