namespace Engine.Tests;

public sealed class TextLayoutTests
{
    private static readonly TextStyle Style = new(16);

    [Theory]
    [InlineData("<b>C</b>", "C")]
    [InlineData("C<sup>7", "C7")]
    [InlineData("<color=#F00>a</color><color=\"red\">b", "ab")]
    [InlineData("1 < 2 <unknown> <3", "1 < 2 <unknown> <3")]
    [InlineData("<color=nonsense>x", "<color=nonsense>x")]
    [InlineData("</b>x", "x")]
    public void AppliesKnownTagsAndShowsOthers(string source, string plain) =>
        Assert.Equal(plain, new TextLayout(source, Style, withTags: true).PlainText);

    [Fact]
    public void ShowsTagsAsTextWhenDisabled() => Assert.Equal("<b>x", new TextLayout("<b>x", Style).PlainText);

    [Fact]
    public void BreaksLinesBetweenWords()
    {
        TextLayout text = new("one two three", Style, new TextLayout("one two", Style).Width + 1);
        Assert.Equal(2, text.LineCount);
        Assert.Equal(0, text.CaretAt(8).X);
        Assert.True(new TextLayout("incomprehensibilities", Style, 60).LineCount > 1);
        Assert.Equal(3, new TextLayout("a\n\n", Style).LineCount);
    }

    [Fact]
    public void NoLineBeginsWithADash() => Assert.NotEqual(
        0, new TextLayout("one two – three", Style, new TextLayout("one two", Style).Width + 1).CaretAt(8).X);

    [Fact]
    public void AppliesPositionsAndIndents()
    {
        TextLayout text = new("<pos=10>-<indent=30>some words that wrap</indent>\nx", Style, 120, withTags: true);
        Assert.Equal([10, 30], new[] { text.CaretAt(0).X, text.CaretAt(1).X });
        Assert.Equal(30, text.CaretAt(text.IndexAt(new(0, text.LineHeight * 1.5f))).X);
        Assert.Equal(0, text.CaretAt(text.PlainText.Length - 1).X);
        Assert.Equal(24, new TextLayout("<pos=20%>x", Style, 120, withTags: true).CaretAt(0).X);
    }

    [Fact]
    public void FindsTheCharacterAtACaretPosition()
    {
        TextLayout text = new("Lantern Bay", Style);
        for (var i = 0; i <= text.PlainText.Length; i++)
            Assert.Equal(i, text.IndexAt(text.CaretAt(i) + new Vector2(0.5f, 1)));
    }

    [Fact]
    public void DrawsMusicalSigns()
    {
        var boxes = new TextLayout("B♭ F♯ G♮", Style).FindCharBoxes();
        Assert.Equal([false, false, true, false, false, true, false, false], boxes.Select(b => b.IsBlank));
        Assert.True(boxes[1].Min.X >= boxes[0].Max.X - 1);
    }

    [Fact]
    public void LaysOutRightToLeftText()
    {
        TextLayout text = new("a שלום 12 טוב b", Style);
        var boxes = text.FindCharBoxes().Select((box, i) => (box.Min.X, text.PlainText[i])).Where(b => b.Item2 != ' ');
        Assert.Equal("aבוט12םולשb", string.Concat(boxes.OrderBy(b => b.X).Select(b => b.Item2)));
    }

    /// <summary>The first letters stay, in every script, and the ellipsis stands where reading ends.</summary>
    [Theory]
    [InlineData("Noa and all her friends", "Noa a")]
    [InlineData("שלום טוב שלום טוב", "וט םולש")]
    [InlineData("Noa שלום טוב שלום", "Noa וט םולש")]
    public void CutsOffTheEndOfALongText(string source, string kept)
    {
        var width = new TextLayout(kept + "…", Style).Width + 1;
        TextLayout text = new(source, Style);
        text.Truncate(1, width);
        Assert.InRange(text.CaretAt(0).X, 0, width);
        var boxes = text.FindCharBoxes().Select((box, i) => (Box: box, Letter: source[i]))
            .Where(letter => !letter.Box.IsBlank).OrderBy(letter => letter.Box.Min.X).ToList();
        Assert.Equal(kept.Replace(" ", ""), string.Concat(boxes.Select(letter => letter.Letter)));
        Assert.InRange(boxes[^1].Box.Max.X, 0, width);
    }

    [Fact]
    public void AnAlignmentTagAppliesToItsLine()
    {
        var centred = Style with { Align = HorizontalAlignment.Center };
        TextLayout text = new("a\n<align=right>b</align>\nc", centred, 100, withTags: true);
        text.AlignIn(100);
        var places = new[] { text.CaretAt(0).X, text.CaretAt(2).X, text.CaretAt(4).X };
        Assert.InRange(places[0], 40, 50);
        Assert.InRange(places[1], 85, 95);
        Assert.InRange(places[2], 40, 50);
    }

    [Fact]
    public void AnIndentAppliesFromTheNextLine()
    {
        var width = new TextLayout("first secon", Style).Width + 1;
        TextLayout text = new("first sec<indent=20>ond", Style, width, withTags: true);
        Assert.Equal(0, text.CaretAt(6).X);
    }

    [Fact]
    public void AppliesCapitalsAndTabularFigures()
    {
        Assert.Equal("C♯ MINOR", new TextLayout("c♯ minor", Style with { Capitals = true }).PlainText);
        var tabular = Style with { Tabular = true };
        Assert.Equal(new TextLayout("111", tabular).Width, new TextLayout("888", tabular).Width, 0.01f);
    }
}
