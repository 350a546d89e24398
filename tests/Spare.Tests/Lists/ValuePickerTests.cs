/*
 * Checks ValuePicker, a wheel that selects the value at the position of its ScrollList. The
 * constructor builds a wheel 200 high around a list 40 high, the height of one row, and records
 * each selection in a list. Tests set Values, move the list by position, drag, wheel, key or
 * click, and step until it rests. They then compare the position, the current value and the
 * sequence of selections.
 */
using Orvo.UI.Visual;

namespace Spare.Tests;

public sealed class ValuePickerTests : StageTest
{
    private readonly List<string?> _selected = [];
    /// <summary>
    /// IsScrolling is set here, while the separate list in StartsWithTheFirstValue leaves it at its
    /// default.
    /// </summary>
    private readonly ScrollList _list = new() { IsScrolling = true };
    private readonly ValuePicker _picker;

    public ValuePickerTests()
    {
        _picker = new() { ItemTemplate = Row, ItemHeight = 40, ScrollList = _list, OnSelected = { _selected.Add } };
        Show(new SceneObject("Wheel")
        {
            At(0, 100, 200, 200), _picker, new SceneObject("List") { At(0, 80, 200, 40), _list },
        });
    }

    private static SceneObject Row()
    {
        // Each state has its own colour, so a test can tell the state of a row from its label
        // alone.
        ValuePickerScrollListItem row = new()
        {
            LabelText = new(), NormalColor = Colour.Black, SelectedColor = Colour.White,
            DisabledColor = Colour.Clear,
        };
        return new("Row") { new LayoutElement { Flexible = new(1, -1) }, row, row.LabelText };
    }

    /// <summary>
    /// Joins all matching labels, so a second row left in the selected colour would show up as "b
    /// c" instead of "c".
    /// </summary>
    private string TextsWithColour(Colour colour) => string.Join(' ', _list.Content.Object.GetAllBelow<TextLabel>()
        .Where(label => label.Colour == colour).Select(static label => label.Text));

    [Theory]
    [InlineData(1.5f, "c")]
    [InlineData(2.5f, "c")]
    [InlineData(2.51f, "d")]
    [InlineData(9, "e")]
    [InlineData(-9, "a")]
    public void SelectsTheNearestValue(float position, string value)
    {
        _picker.Values = ["a", "b", "c", "d", "e"];
        _list.ScrollPosition = 1;
        Host.Step(2);
        _list.ScrollPosition = position;
        Host.Step(2);
        Assert.Equal((value, value), (_picker.CurrentValueItem?.Label, TextsWithColour(Colour.White)));
    }

    [Fact]
    public void StartsWithTheFirstValue()
    {
        ScrollList list = new();
        Page.Add(new SceneObject("Another")
        {
            At(200, 100, 200, 40), list,
            new ValuePicker
            {
                ItemTemplate = Row, ScrollList = list, OnSelected = { _selected.Add }, Values = ["a", "b", "c"],
            },
        });
        Host.Step(3);
        Assert.Equal(["a"], _selected);
    }

    [Fact]
    public void ADragSettlesOnAValue()
    {
        _picker.Values = ["a", "b", "c", "d", "e"];
        Host.Step(2);
        // 88 units up are 2.2 rows, which settle on index 2. The value passed on the way, "b", is
        // reported too.
        Host.Drag(new(100, 692), new(100, 780));
        Host.Step(20);
        Assert.Equal(2, _list.ScrollPosition, 0.001f);
        Assert.Equal(["a", "b", "c"], _selected);
        // A click goes straight to its row: "e" is reported without "d".
        _list.Content.Object.Children[4].Get<ValuePickerScrollListItem>()!.OnClick();
        Host.Step(2);
        Assert.Equal(4, _list.ScrollPosition, 0.001f);
        Assert.Equal(["a", "b", "c", "e"], _selected);
        // New values, while the list still moves.
        Host.Drag(new(100, 692), new(100, 604));
        Host.Step(3);
        // Keeps only what follows the new values. They cancel the movement, return the list to 0
        // and report the new first value once.
        _selected.Clear();
        _picker.Values = ["f", "g", "h", "i", "j"];
        Host.Step(20);
        Assert.Equal(0, _list.ScrollPosition, 0.001f);
        Assert.Equal(["f"], _selected);
    }

    [Theory]
    [InlineData(300, 0, "e")]
    [InlineData(300, 1, "e")]
    [InlineData(300, 4, "e")]
    [InlineData(-300, 3, "a")]
    [InlineData(-300, 4, "a")]
    public void ADragBeyondTheEndSettlesOnTheLastValue(float distance, int from, string value)
    {
        _picker.Values = ["a", "b", "c", "d", "e"];
        Host.Step(2);
        _list.ScrollPosition = from;
        Host.Step(2);
        Host.Drag(new(100, 692), new(100, 692 + distance));
        Host.Step(90);
        // The distance of the letter from 'a' is its index, so "e" means position 4.
        Assert.Equal(value[0] - 'a', _list.ScrollPosition, 0.001f);
        Assert.Equal(value, _picker.CurrentValueItem?.Label);
        // A position that is set while the list still moves replaces its target.
        Host.Drag(new(100, 692), new(100, 692 + distance));
        _list.ScrollPosition = 2;
        Host.Step(90);
        Assert.Equal(2, _list.ScrollPosition, 0.001f);
        Assert.Equal("c", _picker.CurrentValueItem?.Label);
    }

    [Fact]
    public void EachWheelNotchSelectsTheNextValue()
    {
        _picker.Values = ["a", "b", "c", "d", "e"];
        Host.Step(2);
        Host.TurnWheel(new(100, 692), -1);
        Host.Step(5);
        // The second notch comes just 5 steps after the first, and both must count.
        Host.TurnWheel(new(100, 692), -1);
        Host.Step(20);
        Assert.Equal(2, _list.ScrollPosition, 0.001f);
        Host.TurnWheel(new(100, 692), 1);
        Host.Step(20);
        Assert.Equal(1, _list.ScrollPosition, 0.001f);
        Assert.Equal(["a", "b", "c", "b"], _selected);
    }

    [Fact]
    public void KeysSelectValuesButFocusDoesNot()
    {
        _picker.Values = ["a", "b", "c", "d", "e", "f", "g", "h"];
        _list.ScrollPosition = 2;
        Host.Step(2);
        Key[] keys = [Key.Tab, Key.Down, Key.PageDown, Key.PageUp, Key.Home, Key.End];
        // Tab only moves the focus and leaves "c". A page is 200 / 40 = 5 rows: PageDown from
        // index 3 stops at the last index, 7, and PageUp goes back to 2. Each key continues from
        // the result of the one before.
        Assert.Equal(["c", "d", "h", "c", "a", "h"], keys.Select(After));

        string? After(Key key)
        {
            Host.PressKey(key);
            Host.Step(20);
            return _picker.CurrentValueItem?.Label;
        }
    }

    [Fact]
    public void ADisabledValueHasItsOwnColour()
    {
        _picker.Values = ["a", "b"];
        Host.Step(2);
        _picker.ValueItems[0].Enabled = false;
        // The disabled colour replaces the selected one at once, although "a" is still the current
        // value.
        Assert.Equal(("", "a"), (TextsWithColour(Colour.White), TextsWithColour(Colour.Clear)));
        _picker.Values = [];
        Host.Step(2);
        // Moving the empty list must neither fail nor report another selection after the single
        // null.
        _list.Content.Position += Vector2.One;
        Host.Step(2);
        Assert.Null(_picker.CurrentValueItem);
        Assert.Equal(["a", null], _selected);
    }
}
