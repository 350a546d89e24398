namespace Orvo.UI.Visual;

/// <summary>Sets a short title into a panel as up to three lines, each as wide as the panel, and as high as they can
/// be.</summary>
public sealed class TextRectFormatter : BasicBehaviour, ISizeChanged
{
    private const int WordsDropped = 3;
    private const int MaxShortenings = 9;

    /// <summary>A single short word may stay lower than lines have to be.</summary>
    private const int ShortText = 9;

    private string _text = "";

    private readonly record struct Setting(TitleLines.IterationData Chosen, float Scale, float Top);

    /// <summary>One for each line.</summary>
    public required IReadOnlyList<TextLabel> TextComponents { get; init; }

    /// <summary>Each holds the text of its line, below the upper edge of the panel.</summary>
    public required IReadOnlyList<RectNode> Wrappers { get; init; }

    public required RectNode Panel { get; init; }

    /// <summary>What the panel is painted on, for whoever wants to change it with the title.</summary>
    public Graphic? BkgImage { get; init; }

    public float MaxLineHeight { get; init; } = 80;

    public float MinLineHeight { get; init; } = 25;

    /// <summary>For titles that fit in no other way.</summary>
    public float MinLineHeight2 { get; init; } = 20;

    public int MaxTextLength { get; init; } = 80;

    /// <summary>Longer words are parted in the middle.</summary>
    public int MaxWordLength { get; init; } = 16;

    public float LineSpace { get; init; } = 5;

    public string Ellipsis { get; init; } = "...";

    /// <summary>Of the lines that are shown, with the space between them.</summary>
    public float TotalHeight { get; private set; }

    /// <summary>Whatever helps to tell one title from the others while looking for a fault.</summary>
    public string DebugTag { get; set; } = "";

    public void Clear()
    {
        _text = "";
        foreach (var label in TextComponents)
            label.Text = "";
    }

    public void SetText(string text)
    {
        List<string> words = [.. WordsOf(text).SelectMany(Halves)];
        if (words.Count == 0)
        {
            Clear();
            return;
        }

        _text = text;
        var title = Measure(words);
        var found = Find(title, MinLineHeight) ?? Find(title, MinLineHeight2);
        for (var i = 0; found is null && i < MaxShortenings && title.WordCount > WordsDropped; i++)
        {
            title = Measure(title.Shortened(WordsDropped, Ellipsis));
            found = Find(title, MinLineHeight2);
        }

        if (found is { } setting)
            Show(setting);
        else
            ShowWrapped(string.Join(' ', words));
    }

    void ISizeChanged.SizeChanged() => SetText(_text);

    private IEnumerable<string> WordsOf(string text)
    {
        var words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        if (text.Length <= MaxTextLength)
            return words;
        var (count, length) = (0, -1);
        while (count < words.Length && length + 1 + words[count].Length <= MaxTextLength)
            length += 1 + words[count++].Length;
        return count == 0 ? [Ellipsis] : [.. words[..(count - 1)], words[count - 1] + Ellipsis];
    }

    private IEnumerable<string> Halves(string word) =>
        word.Length > MaxWordLength ? [word[..(word.Length / 2)], word[(word.Length / 2)..]] : [word];

    private TitleLines Measure(IEnumerable<string> words) =>
        new(words, TextComponents[0].Style, Panel.Width, LineSpace);

    /// <summary>The highest of those that fit, or a single short word made smaller.</summary>
    private Setting? Find(TitleLines title, float lowest)
    {
        TitleLines.IterationData? best = null;
        TitleLines.IterationData? smallest = null;
        foreach (var candidate in title.Candidates(TextComponents.Count))
        {
            if (smallest is null || candidate.TotalHeight < smallest.TotalHeight)
                smallest = candidate;
            if (candidate.LineHeightMin > lowest && candidate.LineHeightMax < MaxLineHeight &&
                candidate.TotalHeight <= Panel.Height && !(candidate.TotalHeight <= best?.TotalHeight))
            {
                best = candidate;
            }
        }

        if (best is not null)
            return new(best, 1, 0);
        if (smallest is not { Lines: [{ Text.Length: <= ShortText }], TotalHeight: < float.PositiveInfinity })
            return null;
        var scale = Math.Min(1, Panel.Height / smallest.TotalHeight);
        return new(smallest, scale, (Panel.Height - smallest.TotalHeight * scale) / 2);
    }

    private void Show(Setting setting)
    {
        var (chosen, scale, top) = setting;
        TotalHeight = chosen.TotalHeight * scale;
        for (var i = 0; i < Wrappers.Count; i++)
        {
            Wrappers[i].Object.Active = i < chosen.Lines.Count;
            if (i >= chosen.Lines.Count)
                continue;
            var (text, size, height) = chosen.Lines[i];
            Write(i, text, size * scale, top, height * scale);
            top += height + LineSpace;
        }
    }

    /// <summary>No way of breaking it fits, so the type shrinks until it does.</summary>
    private void ShowWrapped(string text)
    {
        Log.Error($"TitleFormatter unable to fit text in: {text}");
        TotalHeight = Panel.Height;
        foreach (var wrapper in Wrappers)
            wrapper.Object.Active = wrapper == Wrappers[0];
        Write(0, text, MaxLineHeight, 0, TotalHeight, isWrapped: true);
    }

    private void Write(int place, string text, float size, float top, float height, bool isWrapped = false)
    {
        var (label, wrapper) = (TextComponents[place], Wrappers[place]);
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
