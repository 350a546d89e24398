namespace Orvo.UI.Visual;

/// <summary>Computes how large the parts of a title are when each fills a line.</summary>
internal sealed class TitleLines
{
    /// <summary>The font size for measuring. Other sizes are proportional.</summary>
    private const float MeasuredSize = 100;

    private readonly string[] _words;
    private readonly (Vector2 Min, Vector2 Max)[] _wordBounds;
    private readonly float _width;
    private readonly float _spacing;

    public TitleLines(IEnumerable<string> words, TextStyle style, float width, float spacing)
    {
        _words = [.. words];
        _width = width;
        _spacing = spacing;
        var boxes = new TextLayout(FullText, style with { Size = MeasuredSize, LetterSpacing = 0 }).FindCharBoxes();
        _wordBounds = new (Vector2, Vector2)[_words.Length];
        var charIndex = 0;
        for (var i = 0; i < _words.Length; charIndex += _words[i++].Length + 1)
            _wordBounds[i] = GetBounds(boxes.AsSpan(charIndex, _words[i].Length));
    }

    /// <summary>A way to break the title into lines.</summary>
    public sealed record IterationData(IReadOnlyList<LineData> Lines, float TotalHeight)
    {
        public float LineHeightMin => Lines.Min(static line => line.Height);

        public float LineHeightMax => Lines.Max(static line => line.Height);
    }

    /// <summary>A line with its font size, and the height of its letters.</summary>
    public readonly record struct LineData(string Text, float Size, float Height);

    public string FullText => string.Join(' ', _words);

    public int WordCount => _words.Length;

    /// <summary>Returns the words without the last ones, and an ellipsis.</summary>
    public IEnumerable<string> Shortened(int removedWords, string ellipsis) =>
        [.. _words[..^(removedWords + 1)], _words[^(removedWords + 1)] + ellipsis];

    /// <summary>Returns the layouts with one to three lines, up to the number of labels.</summary>
    public IEnumerable<IterationData> Candidates(int maxLines)
    {
        var count = _words.Length;
        yield return BuildLayout(maxLines, count);
        for (var first = 1; first < count; first++)
            yield return BuildLayout(maxLines, first, count);
        for (var first = 1; first < count - 1; first++)
        {
            for (var second = first + 1; second < count; second++)
                yield return BuildLayout(maxLines, first, second, count);
        }
    }

    private static (Vector2 Min, Vector2 Max) GetBounds(ReadOnlySpan<CharBox> boxes)
    {
        var min = new Vector2(float.MaxValue);
        var max = new Vector2(float.MinValue);
        foreach (var box in boxes)
        {
            if (!box.IsBlank)
            {
                min = Vector2.Min(min, box.Min);
                max = Vector2.Max(max, box.Max);
            }
        }

        return (min, max);
    }

    private IterationData BuildLayout(int maxLines, params ReadOnlySpan<int> ends)
    {
        var lines = new LineData[Math.Min(maxLines, ends.Length)];
        var from = 0;
        var total = -_spacing;
        for (var i = 0; i < lines.Length; from = ends[i++])
        {
            lines[i] = BuildLine(from, ends[i]);
            total += lines[i].Height + _spacing;
        }

        return new(lines, total);
    }

    private LineData BuildLine(int from, int to)
    {
        var min = new Vector2(float.MaxValue);
        var max = new Vector2(float.MinValue);
        foreach (var (low, high) in _wordBounds.AsSpan(from..to))
        {
            min = Vector2.Min(min, low);
            max = Vector2.Max(max, high);
        }
        var scale = _width / (max.X - min.X);
        // A line without visible characters can't be scaled to the width.
        var height = max.X > min.X ? (max.Y - min.Y) * scale : float.PositiveInfinity;
        return new(string.Join(' ', _words[from..to]), MeasuredSize * scale, height);
    }
}
