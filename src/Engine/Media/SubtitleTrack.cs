using System.Globalization;

namespace Engine;

/// <summary>The subtitles of a video in one language.</summary>
public sealed class SubtitleTrack
{
    private const string Arrow = "-->";

    private readonly List<Line> _lines = [];

    private SubtitleTrack() { }

    /// <summary>Reads a SubRip file: blocks with a number, the times, and lines of text. Blocks without times are
    /// skipped.</summary>
    public static SubtitleTrack Parse(string file)
    {
        SubtitleTrack track = new();
        var rows = file.ReplaceLineEndings("\n").Split('\n');
        for (var i = 0; i < rows.Length; i++)
        {
            if (!TryParseTimes(rows[i], out var start, out var end))
                continue;
            List<string> text = [];
            while (i + 1 < rows.Length && rows[i + 1].Trim() is { Length: > 0 } row)
            {
                text.Add(row);
                i++;
            }

            track._lines.Add(new(start, end, string.Join('\n', text)));
        }

        return track;
    }

    /// <summary>Returns the subtitle at this time, or an empty text.</summary>
    public string TextAt(double seconds)
    {
        foreach (var line in _lines)
        {
            if (seconds >= line.Start && seconds < line.End)
                return line.Text;
        }

        return "";
    }

    private static bool TryParseTimes(string row, out double start, out double end)
    {
        var arrow = row.IndexOf(Arrow, StringComparison.Ordinal);
        end = 0;
        start = 0;
        return arrow > 0 && TryParseTime(row[..arrow], out start) && TryParseTime(
            row[(arrow + Arrow.Length)..], out end);
    }

    private static bool TryParseTime(string text, out double seconds)
    {
        var isTime = TimeSpan.TryParseExact(
            text.Trim().Replace(',', '.'), @"hh\:mm\:ss\.fff", CultureInfo.InvariantCulture, out var time);
        seconds = time.TotalSeconds;
        return isTime;
    }

    private readonly record struct Line(double Start, double End, string Text);
}
