using ContentBuilder.Chords;

namespace ContentBuilder.Playing;

/// <summary>What a player repeats in every bar, by its beats: strokes that share the bar evenly. "." lets the last one
/// ring, "-" ends it, "'" makes one louder, and "=" continues if the last one was the same.</summary>
internal sealed class Figure(string four, string three, string six)
{
    private const string Rings = ".", Ends = "-";

    private readonly string[] _four = four.Split(' '), _three = three.Split(' '), _six = six.Split(' ');

    /// <summary>The strokes in all bars that have this player. A new chord is always struck, unless it is a drum that
    /// is.</summary>
    public IEnumerable<Stroke> Strokes(Sheet sheet, string player, bool hasChords = true)
    {
        List<Stroke> strokes = [];
        foreach (var (bar, at, text) in Places(sheet, player))
        {
            var last = strokes.Count > 0 ? strokes[^1] : new(0, 0, Ends, default);
            Stroke stroke = new(bar, at, text == Rings ? last.Text : text, sheet.Chord(bar, at));
            var goesOn = text == Rings || (text[0] == '=' && text == last.Text);
            if (!goesOn || (hasChords && stroke.Chord != last.Chord && last.Text != Ends))
                strokes.Add(stroke);
        }

        for (var i = 0; i < strokes.Count; i++)
        {
            if (strokes[i] is { Text: not Ends } stroke)
            {
                var end = i + 1 < strokes.Count ? sheet.Second(strokes[i + 1].Bar, strokes[i + 1].At)
                    : sheet.Second(stroke.Bar + 1);
                yield return stroke with { Length = end - sheet.Second(stroke.Bar, stroke.At) };
            }
        }
    }

    private IEnumerable<(int Bar, double At, string Text)> Places(Sheet sheet, string player)
    {
        for (var bar = 1; bar <= sheet.LastBar; bar++)
        {
            var beats = sheet.Bars[bar].Metre.Beats;
            var strokes = beats switch { 2 => _four[..(_four.Length / 2)], 3 => _three, 6 => _six, _ => _four };
            if (!sheet.HasPlayer(player, bar))
            {
                yield return (bar, 0, Ends);
            }
            else if (bar == sheet.LastBar)
            {
                yield return (bar, 0, strokes.First(static stroke => stroke is not (Rings or Ends)));
            }
            else
            {
                for (var i = 0; i < strokes.Length; i++)
                    yield return (bar, (double)i * beats / strokes.Length, strokes[i]);
            }
        }
    }
}

/// <summary>One stroke of a figure, and the seconds that it sounds.</summary>
internal readonly record struct Stroke(int Bar, double At, string Text, ChordName Chord)
{
    public double Length { get; init; }

    public double Strength(Sheet sheet) =>
        sheet.Bars[Bar].Metre.Weight(At) * (Text[^1] == '\'' ? 1.25 : 1) * sheet.Bars[Bar].Loudness;
}
