namespace Engine.Tests;

public sealed class TextFieldTests : StageTest
{
    private readonly List<string> _events = [];
    private readonly TextLabel _label = new() { VerticalAlign = VerticalAlignment.Middle };
    private readonly TextField _field;

    public TextFieldTests()
    {
        _field = new()
        {
            Label = _label,
            Ended = { text => _events.Add($"ended {text}") },
            Cancelled = { text => _events.Add($"cancelled {text}") },
        };
        Show(new SceneObject("field")
        {
            At(0, 0, 300, 40), new RoundedImage(), _field, new SceneObject("text") { RectNode.Fill(), _label },
        });
        _field.Activate();
    }

    [Fact]
    public void SupportsSelectionAndClipboard()
    {
        Host.Type("Hello <b>world");
        Assert.Equal("Hello <b>world", _label.Layout.PlainText);
        Host.PressKey(Key.Left, KeyModifiers.Shift | KeyModifiers.Control);
        Host.PressKey(Key.X, KeyModifiers.Control);
        Assert.Equal(("Hello ", "<b>world"), (_field.Text, Host.Clipboard));
        Host.PressKey(Key.Home);
        Host.PressKey(Key.V, KeyModifiers.Control);
        Assert.Equal(("<b>worldHello ", 8), (_field.Text, _field.Caret));
    }

    [Fact]
    public void WideningTheFieldShowsMoreText()
    {
        Host.Type(new string('w', 60));
        Assert.True(_label.Rect.Position.X < 0);
        _field.Rect.Width = 2000;
        Host.Step();
        Assert.Equal(0, _label.Rect.Position.X);
    }

    [Theory]
    [InlineData('w')]
    [InlineData('ש')]
    public void ALongTextStaysVisible(char letter)
    {
        Host.Type(new string(letter, 60));
        foreach (var key in new[] { Key.Home, Key.End })
        {
            Host.PressKey(key);
            Assert.InRange(_label.Layout.CaretAt(_field.Caret).X + _label.Rect.Position.X, 0, 300);
            Assert.InRange(_label.Rect.Position.X, 300 - _label.Layout.Width, 0);
        }
    }

    [Fact]
    public void ReportsOnlyRealChanges()
    {
        var changes = 0;
        _field.Changed.Add(_ => changes++);
        Host.Type("a");
        _field.Text = "b";
        _field.Text = "b";
        Assert.Equal(2, changes);
    }

    [Fact]
    public void EnterConfirmsAndEscapeRestoresTheText()
    {
        Host.Type("one two");
        Host.PressKey(Key.Left);
        Host.PressKey(Key.Enter);
        _field.Activate();
        Host.Type("!");
        Assert.Equal("one tw!o", _field.Text);
        Host.PressKey(Key.Escape);
        Assert.Equal(["ended one two", "cancelled one two", "ended one two"], _events);
        Assert.False(_field.IsFocused);
    }

    [Fact]
    public void SelectsAWordOrEverythingByRepeatedClicks()
    {
        Host.Type("one two three");
        var place = FromTopLeft(_label.Layout.CaretAt(5).X, 20);
        Host.Click(place);
        Assert.Equal((5, ""), (_field.Caret, _field.SelectedText));
        Host.Click(place);
        Assert.Equal("two", _field.SelectedText);
        Host.Click(place);
        Assert.Equal("one two three", _field.SelectedText);
        Host.Step(60);
        Host.Drag(FromTopLeft(0, 20), place);
        Assert.Equal("one t", _field.SelectedText);
    }

    [Fact]
    public void UndoesChangesWordByWord()
    {
        foreach (var letter in "one two")
            Host.Type($"{letter}");
        Host.PressKey(Key.Z, KeyModifiers.Control);
        Assert.Equal("one", _field.Text);
        Host.PressKey(Key.Z, KeyModifiers.Control);
        Assert.Equal("", _field.Text);
        Host.PressKey(Key.Y, KeyModifiers.Control);
        Host.PressKey(Key.Z, KeyModifiers.Control | KeyModifiers.Shift);
        Assert.Equal("one two", _field.Text);
    }

    [Fact]
    public void APasswordIsNeitherShownNorCopied()
    {
        _field.Content = FieldContent.Password;
        Host.Type("my ");
        Host.Type("secret");
        Assert.Equal("•••••••••", _label.Layout.PlainText);
        Host.PressKey(Key.A, KeyModifiers.Control);
        Host.PressKey(Key.C, KeyModifiers.Control);
        Host.PressKey(Key.X, KeyModifiers.Control);
        Assert.Equal(("my secret", ""), (_field.Text, Host.Clipboard));
        _field.Content = FieldContent.Standard;
        Assert.Equal("my secret", _label.Layout.PlainText);
        _field.Text = "";
        Host.PressKey(Key.Z, KeyModifiers.Control);
        Assert.Equal("", _field.Text);
    }

    [Theory]
    [InlineData(FieldContent.Integer, 9, "1a2-3", "123")]
    [InlineData(FieldContent.Integer, 9, "-7", "-7")]
    [InlineData(FieldContent.Standard, 9, "two\nlines", "twolines")]
    [InlineData(FieldContent.Standard, 3, "ab🎸", "ab")]
    public void RejectsInvalidCharacters(FieldContent content, int most, string typed, string text)
    {
        (_field.Content, _field.MaxCharacters) = (content, most);
        Host.Type(typed);
        Assert.Equal(text, _field.Text);
    }

    [Fact]
    public void TheCaretMovesByWholeCharacters()
    {
        Host.Type("e\u0301🎸x");
        Host.PressKey(Key.Left);
        Host.PressKey(Key.Backspace);
        Assert.Equal("e\u0301x", _field.Text);
        Host.PressKey(Key.Backspace);
        Assert.Equal("x", _field.Text);
    }

    [Fact]
    public void KeepsTheCaretWhenAListenerChangesTheText()
    {
        _field.Changed.Add(text => _field.Text = text.Replace("?", "").ToUpperInvariant());
        Host.Type("ad");
        Host.PressKey(Key.Left);
        Host.Type("b");
        Host.Type("?");
        Host.Type("c");
        Assert.Equal(("ABCD", 3), (_field.Text, _field.Caret));
    }

    [Fact]
    public void ShowsTheCompositionOfAnInputMethod()
    {
        Host.Type("ab");
        Host.PressKey(Key.Left);
        Host.Compose("ni");
        Host.PressKey(Key.Backspace);
        Assert.Equal(("anib", "ab"), (_label.Layout.PlainText, _field.Text));
        Host.Type("你");
        Assert.Equal(("a你b", "a你b"), (_label.Layout.PlainText, _field.Text));
    }

    [Fact]
    public void ScrollsToTheCaret()
    {
        Host.Type(new string('m', 100));
        Assert.InRange(_label.Layout.CaretAt(100).X + _label.Rect.Position.X, 290, 300);
        Host.PressKey(Key.Home);
        Assert.Equal(0, _label.Rect.Position.X);
    }
}
