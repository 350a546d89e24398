/*
 * Checks how layout groups size and place their children, and when size listeners are told. The
 * tests show a small tree, let frames pass with Host.Step or call ForceUpdate, and then read world
 * corners. World Y points up and the top of the page is at 892, so lower rows have smaller values.
 * Box supplies children with fixed layout wishes, Fitted supplies children that take the size of
 * their text, and the private components at the end stand for custom groups and listeners.
 */
namespace Engine.Tests;

public sealed class LayoutTests : StageTest
{
    private static SceneObject Box(string name, float preferred, float flexible = -1, float min = -1) => new(name)
    {
        new RoundedImage(),
        new LayoutElement { Min = new(min), Preferred = new(preferred), Flexible = new(flexible) },
    };

    private (float From, float To) HorizontalRange(string name)
    {
        // Corner 0 is the bottom left and corner 2 the top right, so their X values are the two
        // sides.
        var corners = Host.Find(name).Rect.WorldCorners();
        return (corners[0].X, corners[2].X);
    }

    [Fact]
    public void ARowSharesTheRemainingWidth()
    {
        var row = new HorizontalGroup { Padding = new(10), Spacing = 5 };
        Show(new SceneObject("row") { At(0, 0, 300, 50), row, Box("a", 50), Box("b", 40, 1), Box("c", 30, 3) });
        // Padding and two gaps leave 300 - 20 - 10 = 270, and the preferred widths take 120 of it.
        // The other 150 is split 1 to 3, so b gets 40 + 37.5 and c gets 30 + 112.5.
        Assert.Equal(((10, 60), (65, 142.5f), (147.5f, 290)), (HorizontalRange("a"), HorizontalRange("b"), HorizontalRange("c")));

        Host.Find("b").Active = false;
        Host.Step();
        // Without b there is one gap less and no rival for the spare width: c starts at 60 + 5 and
        // fills up to the padding at 290.
        Assert.Equal((65, 290), HorizontalRange("c"));

        row.Reverse = true;
        Host.Step();
        Assert.Equal((240, 290), HorizontalRange("a"));
    }

    [Fact]
    public void MovingAChildUpdatesBothRows()
    {
        SceneObject first = new("first") { At(0, 0, 300, 50), new HorizontalGroup(), Box("a", 50), Box("b", 40) };
        SceneObject second = new("second") { At(0, 60, 300, 50), new HorizontalGroup(), Box("c", 30) };
        Show(first, second);
        Host.Find("a").SetParent(second);
        Host.Step();
        // The row that lost a child closes the gap, and the moved child comes last in its new row,
        // after the 30 of c.
        Assert.Equal(((0, 40), (30, 80)), (HorizontalRange("b"), HorizontalRange("a")));
    }

    [Fact]
    public void ChildrenShrinkProportionally()
    {
        Show(new SceneObject("row")
        {
            At(0, 0, 60, 50), new HorizontalGroup(), Box("a", 80, min: 20), Box("b", 40, min: 0),
        });
        // The minimums add up to 20 and the preferred widths to 120, so a width of 60 covers (60 -
        // 20) / (120 - 20) = 0.4 of the range between them. That gives a 20 + 0.4 * 60 = 44 and b
        // 0.4 * 40 = 16.
        Assert.Equal(((0, 44), (44, 60)), (HorizontalRange("a"), HorizontalRange("b")));
    }

    [Fact]
    public void AColumnFitsTheHeightOfItsTexts()
    {
        TextLabel text = new()
        {
            Text = "Words that need more lines when there is less room for them", Style = new(16, LineHeight: 20),
        };
        var size = At(0, 0, 400, 0);
        Show(new SceneObject("column")
        {
            size, new VerticalGroup { Padding = new(0, 10) }, new SizeToContent { Vertical = Fit.Preferred },
            new SceneObject("text") { text },
        });
        // Each line is 20 high, and the padding adds 10 above and 10 below.
        Assert.Equal(20 * text.Layout.LineCount + 20, size.Height);
        var before = size.Height;
        size.Width = 120;
        Host.Step();
        Assert.True(text.Layout.LineCount > 3);
        Assert.Equal(20 * text.Layout.LineCount + 20, size.Height);
        Assert.True(size.Height > before);

        text.Text = "Short";
        // No frame passes here, so the new height has to come from ForceUpdate itself: one line of
        // 20 plus 20 of padding.
        Host.Stage.Layout.ForceUpdate(size.Object);
        Assert.Equal(40, size.Height);
    }

    [Fact]
    public void ReportsTheFinalSizeOnce()
    {
        var listener = new Listener();
        Show(new SceneObject("row")
        {
            At(0, 0, 300, 50), new HorizontalGroup { ForceExpand = (true, true) }, new SceneObject("a") { listener },
        });
        // The additional frames would reveal a repeated report of an unchanged size.
        Host.Step(3);
        Host.Find("row").Rect.Width = 200;
        Host.Step(3);
        Assert.Equal([new(300, 50), new(200, 50)], listener.Heard);
    }

    /// <summary>Meanwhile the listener may have adapted to another size.</summary>
    [Fact]
    public void ReportsTheSizeAgainAfterReactivation()
    {
        Listener listener = new();
        SceneObject box = new("box") { At(0, 0, 300, 50), listener };
        Show(box);
        Host.Step();
        box.Active = false;
        Host.Step();
        box.Rect.Width = 900;
        box.Active = true;
        // The width is back at 300 before a frame runs, so 900 is not heard, and the second report
        // is due to the reactivation rather than to a different size.
        box.Rect.Width = 300;
        Host.Step();
        Assert.Equal([new(300, 50), new(300, 50)], listener.Heard);
    }

    [Fact]
    public void AGridFillsItsRows()
    {
        Show(new SceneObject("grid")
        {
            At(0, 0, 230, 300), new GridGroup { CellSize = new(100, 20), Spacing = new(10) },
            Box("a", 0), Box("b", 0), Box("c", 0),
        });
        // Two cells and a gap take 210 of the 230; a third cell would need 320, so c starts the
        // second row. The cell size counts here, not the boxes' preferred size of 0.
        Assert.Equal([(0, 100), (110, 210), (0, 100)], new[] { "a", "b", "c" }.Select(HorizontalRange));
        // The second row starts one cell height and one gap lower: 20 + 10.
        Assert.Equal(892 - 30, Host.Find("c").Rect.WorldCorners()[1].Y);
    }

    private static SceneObject Fitted(string name) => new(name)
    {
        new TextLabel { Text = name, Style = new(16, LineHeight: 20) },
        new SizeToContent { Horizontal = Fit.Preferred, Vertical = Fit.Preferred },
    };

    [Fact]
    public void SiblingsMoveWhenAFittedChildGrows()
    {
        Show(new SceneObject("row")
        {
            At(0, 0, 400, 20), new HorizontalGroup { ControlSize = (false, false) }, Fitted("a"), Fitted("b"),
        });
        Assert.Equal(HorizontalRange("a").To, HorizontalRange("b").From);
        Host.Find("a").Get<TextLabel>()!.Text = "much wider";
        Host.Step();
        Assert.True(HorizontalRange("a").To > 60);
        Assert.Equal(HorizontalRange("a").To, HorizontalRange("b").From);
    }

    [Fact]
    public void ForceUpdateCompletesNestedLayouts()
    {
        SceneObject column = new("column")
        {
            At(0, 0, 200, 300), new VerticalGroup { ControlSize = (false, false), Spacing = 5 },
            Fitted("one"), Fitted("two"), Fitted("three"),
        };
        // The column is added after Show and no step follows, so ForceUpdate alone must fit the
        // three texts and then stack them. Each is 20 high with a gap of 5, hence tops 25 apart.
        Show();
        Page.Add(column);
        Host.Stage.Layout.ForceUpdate(column);
        Assert.Equal([892, 867, 842], column.Children.Select(c => c.Rect.WorldCorners()[1].Y));
    }

    [Fact]
    public void ACustomGroupArrangesItsChildren()
    {
        Show(new SceneObject("column")
        {
            At(0, 0, 100, 300), new VerticalGroup { Spacing = 10, ForceExpand = (true, false) },
            new SceneObject("tags") { new Wrapping(), Box("a", 40), Box("b", 40), Box("c", 40) }, Box("below", 20),
        });
        Assert.Equal([(0, 40), (48, 88), (0, 40)], new[] { "a", "b", "c" }.Select(HorizontalRange));
        var tops = new[] { "b", "c", "below" }.Select(n => Host.Find(n).Rect.WorldCorners()[1].Y);
        // The third box would end at 96 + 40 = 136, beyond the width of 100, so it wraps to 40 + 8
        // = 48. The group is then 48 + 40 = 88 high, and the column's spacing of 10 puts the next
        // child at 98.
        Assert.Equal([892, 892 - 48, 892 - 98], tops);
    }

    [Fact]
    public void WarnsAboutALayoutThatNeverSettles()
    {
        Show(new SceneObject("restless") { At(0, 0, 100, 100), new HorizontalGroup(), Box("a", 10), new Restless() });
        Assert.Contains(Host.Log, l => l.Level == LogLevel.Warning && l.Text.Contains("/Page/restless"));
    }

    /// <summary>Arranges as many children side by side as fit.</summary>
    private sealed class Wrapping : LayoutGroup
    {
        private const float Gap = 8;

        /// <summary>
        /// The height depends on where rows break, and so on Rect.Width, which must be final before
        /// axis 1 is measured.
        /// </summary>
        protected override LayoutSize MeasureContent(int axis) => axis == 0 ? new(0, 0) : new(Flow(null), Flow(null));

        public override void Arrange(int axis)
        {
            // Both axes are placed in the second pass, because a child's X also depends on the row
            // breaks.
            if (axis == 1)
            {
                Flow((child, place, size) =>
                {
                    PlaceChild(child, 0, place.X, size.X);
                    PlaceChild(child, 1, place.Y, size.Y);
                });
            }
        }

        /// <summary>
        /// Measuring and arranging share this walk so that they break rows alike; with null it only
        /// measures.
        /// </summary>
        private float Flow(Action<SceneObject, Vector2, Vector2>? place)
        {
            var at = Vector2.Zero;
            foreach (var child in ArrangedChildren)
            {
                Vector2 size = new(Layout.Measure(child, 0).Preferred, Layout.Measure(child, 1).Preferred);
                // The check for X above 0 keeps a child wider than the group in its row instead of
                // wrapping it from an empty one.
                if (at.X > 0 && at.X + size.X > Rect.Width)
                    at = new(0, at.Y + size.Y + Gap);
                place?.Invoke(child, at, size);
                at.X += size.X + Gap;
            }

            // Adds the last row, whose height is that of the 40-unit boxes in the test.
            return at.Y + 40;
        }
    }

    private sealed class Restless : Component, ISizeListener
    {
        /// <summary>
        /// Every report changes the size again and so causes the next one, which keeps the layout
        /// from settling.
        /// </summary>
        public void SizeChanged() => Rect.Width += 1;
    }

    private sealed class Listener : Component, ISizeListener
    {
        public List<Vector2> Heard { get; } = [];

        public void SizeChanged() => Heard.Add(Rect.Size);
    }
}
