namespace Orvo.UI.Visual;

/// <summary>Formats a short title to fill a panel with up to three lines, each as wide as the panel.</summary>
public sealed class TextRectFormatter : BasicBehaviour, ISizeListener
{
    private const int WordsPerShortening = 3;
    private const int MaxShortenings = 9;

    /// <summary>Single words up to this length can be lower than the minimum line height.</summary>
    private const int ShortTextLength = 9;

    private string _text = "";

    /// <summary>A way to break the title into lines, the factor for its size, and its distance from the upper
    /// edge.</summary>
    private readonly record struct FittedTitle(TitleLines.IterationData Layout, float Scale, float Top);

    /// <summary>The labels of the lines.</summary>
    public required IReadOnlyList<TextLabel> TextComponents { get; init; }

    /// <summary>The rectangles of the lines, anchored to the upper edge of the panel.</summary>
    public required IReadOnlyList<RectNode> Wrappers { get; init; }

    public required RectNode Panel { get; init; }

    /// <summary>The panel's background.</summary>
    public Graphic? BkgImage { get; init; }

    public float MaxLineHeight { get; init; } = 80;

    public float MinLineHeight { get; init; } = 25;

    /// <summary>The minimum line height for titles that don't fit otherwise.</summary>
    public float MinLineHeight2 { get; init; } = 20;

    public int MaxTextLength { get; init; } = 80;

    /// <summary>Longer words are split in the middle.</summary>
    public int MaxWordLength { get; init; } = 16;

    public float LineSpace { get; init; } = 5;

    public string Ellipsis { get; init; } = "...";

    /// <summary>The height of the visible lines with their spacing.</summary>
    public float TotalHeight { get; private set; }

    /// <summary>A name for this title in debug logs.</summary>
    public string DebugTag { get; set; } = "";

    public void Clear()
    {
        _text = "";
        foreach (var label in TextComponents)
            label.Text = "";
    }

    public void SetText(string text)
    {
        List<string> words = [.. GetLimitedWords(text).SelectMany(SplitLongWord)];
        if (words.Count == 0)
        {
            Clear();
            return;
        }

        _text = text;
        var title = Measure(words);
        var found = FindLayout(title, MinLineHeight) ?? FindLayout(title, MinLineHeight2);
        for (var i = 0; found is null && i < MaxShortenings && title.WordCount > WordsPerShortening; i++)
        {
            title = Measure(title.Shortened(WordsPerShortening, Ellipsis));
            found = FindLayout(title, MinLineHeight2);
        }

        if (found is { } fitted)
            ShowTitle(fitted);
        else
            ShowWrapped(string.Join(' ', words));
    }

    void ISizeListener.SizeChanged() => SetText(_text);

    private IEnumerable<string> GetLimitedWords(string text)
    {
        var words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        if (text.Length <= MaxTextLength)
            return words;
        var count = 0;
        var length = -1;
        while (count < words.Length && length + 1 + words[count].Length <= MaxTextLength)
            length += 1 + words[count++].Length;
        return count == 0 ? [Ellipsis] : [.. words[..(count - 1)], words[count - 1] + Ellipsis];
    }

    private IEnumerable<string> SplitLongWord(string word) =>
        word.Length > MaxWordLength ? [word[..(word.Length / 2)], word[(word.Length / 2)..]] : [word];

    private TitleLines Measure(IEnumerable<string> words) =>
        new(words, TextComponents[0].Style, Panel.Width, LineSpace);

    /// <summary>Returns the highest layout that fits, or a single short word in a smaller size.</summary>
    private FittedTitle? FindLayout(TitleLines title, float minLineHeight)
    {
        TitleLines.IterationData? best = null;
        TitleLines.IterationData? smallest = null;
        foreach (var candidate in title.Candidates(TextComponents.Count))
        {
            if (smallest is null || candidate.TotalHeight < smallest.TotalHeight)
                smallest = candidate;
            // The last comparison is negated, so that it is also true for the first layout that fits.
            if (candidate.LineHeightMin > minLineHeight && candidate.LineHeightMax < MaxLineHeight &&
                candidate.TotalHeight <= Panel.Height && !(candidate.TotalHeight <= best?.TotalHeight))
            {
                best = candidate;
            }
        }

        if (best is not null)
            return new(best, 1, 0);
        if (smallest is not { Lines: [{ Text.Length: <= ShortTextLength }], TotalHeight: < float.PositiveInfinity })
            return null;
        var scale = Math.Min(1, Panel.Height / smallest.TotalHeight);
        return new(smallest, scale, (Panel.Height - smallest.TotalHeight * scale) / 2);
    }

    private void ShowTitle(FittedTitle fitted)
    {
        var (layout, scale, top) = fitted;
        TotalHeight = layout.TotalHeight * scale;
        for (var i = 0; i < Wrappers.Count; i++)
        {
            Wrappers[i].Object.Active = i < layout.Lines.Count;
            if (i >= layout.Lines.Count)
                continue;
            var (text, size, height) = layout.Lines[i];
            ShowLine(i, text, size * scale, top, height * scale);
            top += height + LineSpace;
        }
    }

    /// <summary>Shows a title for which no layout fits, in a smaller font size.</summary>
    private void ShowWrapped(string text)
    {
        Log.Error($"TitleFormatter unable to fit text in: {text}");
        TotalHeight = Panel.Height;
        foreach (var wrapper in Wrappers)
            wrapper.Object.Active = wrapper == Wrappers[0];
        ShowLine(0, text, MaxLineHeight, 0, TotalHeight, isWrapped: true);
    }

    private void ShowLine(int lineIndex, string text, float size, float top, float height, bool isWrapped = false)
    {
        var label = TextComponents[lineIndex];
        var wrapper = Wrappers[lineIndex];
        wrapper.Position = new(0, -top);
        wrapper.Height = label.Rect.Height = height;
        label.Rect.Position = Vector2.Zero;
        label.Text = text;
        label.WithTags = false;
        label.Wrap = isWrapped;
        label.MinSize = isWrapped ? 1 : 0;
        label.Style = label.Style with
        {
            Size = size,
            LineHeight = 0,
            LetterSpacing = 0,
            Align = HorizontalAlignment.Geometry,
        };
        label.VerticalAlign = VerticalAlignment.Geometry;
    }
}
