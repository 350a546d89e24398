using System.Globalization;

namespace Engine;

/// <summary>What is said in a video, as text with its times.</summary>
public sealed class SubtitleTrack
{
    private const string Arrow = "-->";

    private readonly List<Line> _lines = [];

    private SubtitleTrack() { }

    /// <summary>From a SubRip file: blocks of a number, the times, and lines of text. Whatever has no times is passed
    /// over.</summary>
    public static SubtitleTrack Parse(string file)
    {
        SubtitleTrack track = new();
        var rows = file.ReplaceLineEndings("\n").Split('\n');
        for (var i = 0; i < rows.Length; i++)
        {
            if (!TryTimes(rows[i], out var start, out var end))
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

    /// <summary>Empty while nothing is said.</summary>
    public string TextAt(double seconds)
    {
        foreach (var line in _lines)
        {
            if (seconds >= line.Start && seconds < line.End)
                return line.Text;
        }

        return "";
    }

    private static bool TryTimes(string row, out double start, out double end)
    {
        var arrow = row.IndexOf(Arrow, StringComparison.Ordinal);
        end = 0;
        start = 0;
        return arrow > 0 && TryTime(row[..arrow], out start) && TryTime(row[(arrow + Arrow.Length)..], out end);
    }

    private static bool TryTime(string text, out double seconds)
    {
        var isTime = TimeSpan.TryParseExact(
            text.Trim().Replace(',', '.'), @"hh\:mm\:ss\.fff", CultureInfo.InvariantCulture, out var time);
        seconds = time.TotalSeconds;
        return isTime;
    }

    private readonly record struct Line(double Start, double End, string Text);
}
