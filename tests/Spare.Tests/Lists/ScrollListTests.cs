/*
 * Checks ScrollList, which shows a long collection with a limited number of reused row objects.
 * The constructor fills a collection of 1000 numbers whose values equal their positions, and
 * ShowList attaches it and puts the list on the stage. Tests then move the list by position,
 * content offset, drag or key, step the host, and compare ScrollPosition with what the row objects
 * show. A row of 35 and a spacing of 5 make one unit of ScrollPosition 40 units high, on which
 * most expected numbers rest.
 */
using Orvo.UI.Visual;

namespace Spare.Tests;

public sealed class ScrollListTests : StageTest
{
    private readonly ScrollList _list = new() { Spacing = 5 };
    private readonly Numbers _numbers;
    /// <summary>
    /// Counts the row objects ever built, which shows whether scrolling reuses them.
    /// </summary>
    private int _created;

    public ScrollListTests()
    {
        _numbers = new() { ItemHeight = 35, ItemTemplate = Make };
        _numbers.Fill(1000);

        SceneObject Make()
        {
            _created++;
            // The flexible width lets a row follow the width of the list, which the resizing test
            // depends on.
            return new("Item") { new Item(), new RoundedImage(), new LayoutElement { Flexible = new(1, -1) } };
        }
    }

    /// <summary>
    /// Evaluated anew at each use, in the order of the children, so it reflects the rows after the
    /// latest step.
    /// </summary>
    private IEnumerable<Item> Items => _list.Content.Object.Children.Select(static child => child.Get<Item>()!);

    private void ShowList(float height = 200)
    {
        _list.Collection = _numbers;
        Show(new SceneObject("List") { At(0, 100, 400, height), _list });
    }

    /// <summary>Returns the position at the upper edge of the list, by the positions of the objects.</summary>
    private float TopOnScreen()
    {
        // World y grows upwards. The row at the upper edge is the last one whose own top is not
        // below that edge; the distance between the two, divided by 40, is the fraction. If the
        // top of row 2 is 20 above the edge, the result is 2.5. This needs children in ascending
        // order and a row pitch of 40.
        var top = _list.Rect.WorldPosition.Y;
        var item = Items.Last(i => i.Rect.WorldPosition.Y + i.Rect.Max.Y > top - 0.01f);
        return item.Position + (item.Rect.WorldPosition.Y + item.Rect.Max.Y - top) / 40;
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(2.5f, 2.5f)]
    [InlineData(-3, 0)]
    [InlineData(500, 500)]
    [InlineData(999, 994.875f)]
    [InlineData(5000, 994.875f)]
    public void StartsAtAnyPosition(float wanted, float shown)
    {
        ShowList();
        _list.ScrollPosition = wanted;
        Host.Step();
        // Updating again without a change must leave the rows and the position as they are.
        _list.UpdateItems();
        Host.Step();
        Assert.Equal(shown, _list.ScrollPosition, 0.001f);
        Assert.Equal(shown, TopOnScreen(), 0.001f);
        // At least five rows, the height of the list, are kept above the upper edge, unless the
        // start of the collection is nearer.
        Assert.InRange(Items.First().Position, 0, Math.Max(0, shown - 5));
        Assert.Equal(Enumerable.Range(Items.First().Position, 40), Items.Select(static item => item.Position));
        Assert.All(Items, static item => Assert.Equal((item.Position, 35f), (item.Shown, item.Rect.Height)));
    }

    [Fact]
    public void ReusesItemsWhileScrolling()
    {
        // Without elasticity the position stops changing at either end, which is what ends the
        // inner loop.
        _list.Elastic = false;
        ShowList();
        // A positive offset moves the content up, towards the end of the collection; the second
        // pass returns to the start.
        foreach (var distance in (float[])[30, -30])
        {
            for (var last = _list.ScrollPosition; ; last = _list.ScrollPosition)
            {
                _list.Content.Position += new Vector2(0, distance);
                Host.Step();
                Assert.Equal(_list.ScrollPosition, TopOnScreen(), 0.01f);
                if (Math.Abs(last - _list.ScrollPosition) < 0.01f)
                    break;
                // A step of 30 is 30 / 40 = 0.75 rows, so a larger jump would mean that moving row
                // objects had shifted the view.
                Assert.InRange(Math.Abs(_list.ScrollPosition - last), 0, 0.76f);
            }
        }

        Assert.Equal((0, 40), (_list.ScrollPosition, _created));
    }

    [Theory]
    [InlineData(1)]
    [InlineData(1.37f)]
    public void TheCachedPictureEqualsANewOne(float scale)
    {
        ShowList();
        // At 1.37 the rows no longer begin on whole pixels, a harder case for a picture that is
        // moved and partly redrawn.
        _list.Rect.Scale = new(scale);
        foreach (var distance in (float[])[35, -35])
        {
            // 60 steps of 35 are 52.5 rows each way, more than the 40 row objects, so rows are
            // reused before the pictures are compared.
            for (var i = 0; i < 60; i++)
            {
                _list.Content.Position += new Vector2(0, distance);
                Host.Step();
            }
        }

        Assert.InRange(_list.ScrollPosition, 0, 1);
        var kept = Host.Stage.Surface.Capture().GetPixels();
        // Turning the cached layer off makes the next step draw all rows afresh, as the reference.
        _list.Content.Object.IsCachedLayer = false;
        Host.Step();
        var fresh = Host.Stage.Surface.Capture().GetPixels();
        // The anti-aliased corners may differ slightly.
        Assert.DoesNotContain(kept.Zip(fresh), static pixel => Math.Abs(pixel.First.R - pixel.Second.R) > 60);
        // Guards against two equal but blank pictures.
        Assert.True(fresh.Distinct().Count() > 5);
    }

    [Fact]
    public void SelectsOneItem()
    {
        ShowList();
        Items.ElementAt(3).Selected = true;
        Items.ElementAt(7).Selected = true;
        Assert.Equal(7, _list.SelectedPosition);
        Assert.Equal([7], Items.Where(static item => item.Selected).Select(static item => item.Position));
        // The selection belongs to the position, not to the row object: the rows reused here must
        // not look selected, and position 7 must be selected again on return.
        _list.ScrollPosition = 500;
        Host.Step();
        Assert.DoesNotContain(Items, static item => item.Selected);
        _list.ScrollPosition = 6;
        Host.Step();
        Assert.Equal([7], Items.Where(static item => item.Selected).Select(static item => item.Position));
    }

    [Fact]
    public void GoesBackToTheSelectedPositionAfterADrag()
    {
        _list.IsScrolling = true;
        ShowList();
        _list.SelectedPosition = 4;
        // Pointer y grows upwards, so this drag moves the list 160 / 40 = 4 rows away from the
        // selected position.
        Host.Drag(new(200, 600), new(200, 760));
        Host.Step(12);
        Assert.Equal(4, _list.ScrollPosition, 0.001f);
        Host.Step(30);
        Assert.Equal(4, _list.ScrollPosition, 0.001f);
        // Also if the list is hidden during the animation.
        Host.Drag(new(200, 600), new(200, 760));
        Host.Step(3);
        Assert.NotEqual(4, _list.ScrollPosition, 0.001f);
        // Hiding stops the animation halfway; the list must stand at the selected position soon
        // after it is shown again.
        _list.Object.Active = false;
        Host.Step(3);
        _list.Object.Active = true;
        Host.Step(2);
        Assert.Equal(4, _list.ScrollPosition, 0.001f);
    }

    [Fact]
    public void SuspendingADragStopsTheList()
    {
        ShowList();
        Host.Press(new(200, 600));
        Host.MoveTo(new(200, 640));
        Host.Step();
        var held = _list.ScrollPosition;
        _list.SuspendDrag();
        Host.MoveTo(new(200, 700));
        Host.Step();
        Assert.Equal(held, _list.ScrollPosition);
        _list.ResumeDrag();
        Host.MoveTo(new(200, 740));
        Host.Step();
        // Only the 40 units since the drag was resumed count, which is one row. The 60 moved while
        // it was suspended are not made up for.
        Assert.Equal(held + 1, _list.ScrollPosition, 0.001f);
    }

    [Theory]
    [InlineData(12, 10)]
    [InlineData(10, 10)]
    [InlineData(8, 8)]
    [InlineData(16, 12.125f)]
    [InlineData(16, 12, 5)]
    [InlineData(8, 8, 5)]
    [InlineData(700, 700)]
    public void ScrollsJustFarEnoughToShowAPosition(int wanted, float shown, float spacing = 0)
    {
        _list.Spacing = spacing;
        // Keeps the row pitch at 40 for either spacing.
        _numbers.ItemHeight = 40 - spacing;
        ShowList(195);
        _list.ScrollPosition = 10;
        Host.Step();
        _list.EnsureVisiblePosition(wanted);
        Host.Step();
        Assert.Equal(shown, _list.ScrollPosition, 0.001f);
    }

    [Fact]
    public void HandlesACollectionThatShrinks()
    {
        ShowList();
        _list.ScrollPosition = 900;
        Host.Step();
        _numbers.Fill(3);
        // Fill only replaces the data, so the test raises the change itself.
        _numbers.OnCollectionChanged?.Invoke(_numbers);
        Host.Step();
        Assert.Equal([0, 1, 2], Items.Select(static item => item.Position));
        _list.Collection = null;
        Assert.Empty(Items);
        // Each attached item has been detached again, including those dropped when the collection
        // shrank.
        Assert.Equal(0, _numbers.Attached);
    }

    [Theory]
    [InlineData(Key.End, 994.875f)]
    [InlineData(Key.Home, 0)]
    public void KeysScrollToBothEnds(Key key, float position)
    {
        ShowList();
        _list.ScrollPosition = 400;
        Host.Step();
        Host.PressKey(key);
        Host.Step(30);
        Assert.Equal(position, _list.ScrollPosition, 0.001f);
    }

    [Fact]
    public void ResizingKeepsThePosition()
    {
        ShowList();
        _list.ScrollPosition = 20.5f;
        Host.Step();
        _list.Rect.Size = new(300, 400);
        Host.Step();
        Assert.Equal(20.5f, _list.ScrollPosition, 0.001f);
        // Twice the height needs twice the row objects, 80 instead of 40.
        Assert.Equal((80, 300), (Items.Count(), Items.First().Rect.Width));
    }

    private sealed class Item : UniformScrollListItem
    {
        /// <summary>
        /// The value rendered last. It must equal Position, which exposes a reused row that was not
        /// rendered again.
        /// </summary>
        public int Shown { get; set; }
    }

    private sealed class Numbers : UniformScrollListCollection<int>
    {
        public int Attached { get; private set; }

        public void Fill(int count) => Data = [.. Enumerable.Range(0, count)];

        protected override void AttachItem(UniformScrollListItem item, int value) => Attached++;

        protected override void RenderItem(UniformScrollListItem item, int value)
        {
            ((Item)item).Shown = value;
            // The hue advances by 0.13 a row and wraps at 1, so neighbouring rows differ clearly
            // and a misplaced row changes the picture.
            item.Object.Get<RoundedImage>()!.Colour = Colour.FromHsv(value * 0.13f % 1, 1, 1);
        }

        protected override void DetachItem(UniformScrollListItem item, int value) => Attached--;
    }
}
