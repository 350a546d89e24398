/*
 * Tests a pager of four pages, each 400 wide, with gestures and with direct calls. Touches reach
 * the pager through the gesture area and the mapper, while the other tests set positions or call
 * its movement methods. A position is counted in pages, so position 1 puts the strip at -400. The
 * constructor builds and shows the whole tree, and the recorded page changes start empty for each
 * test.
 */
using Orvo.UI.Visual;
using Tirro.UI;

namespace Spare.Tests;

public sealed class PageScrollTests : StageTest
{
    private readonly RectNode _strip = RectNode.Fill();
    private readonly PageScroll _pager;
    private readonly PageScrollGestureMapper _mapper;
    private readonly List<int> _pageChanges = [];

    public PageScrollTests()
    {
        _pager = new()
        {
            PaginationRect = _strip, AnimationTime = 0.5f, EaseMinimumTime = 0.3f, OverscrollSoftLimit = 0.5f,
            Pages = [.. Enumerable.Range(0, 4).Select(static _ => RectNode.Fill())],
        };
        _pager.OnPageChanged += _pageChanges.Add;
        _mapper = new() { PageScroll = _pager };
        Show(new SceneObject("Pager")
        {
            At(0, 0, 400, 800), new Touchable(), _pager, _mapper,
            new GestureArea { Panned = { _mapper.HorizontalPan } },
            new SceneObject("Strip") { _strip }.With(_pager.Pages.Select(static page => new SceneObject { page })),
        });
    }

    /// <summary>Pans by these distances. The finger rests before its release, so that only the distance
    /// counts.</summary>
    private void Pan(params float[] ways)
    {
        var at = new Vector2(200, 400);
        Host.Press(at);
        Host.MoveTo(at += new Vector2(20 * Math.Sign(ways[0]), 0));
        foreach (var way in ways)
        {
            Host.MoveTo(at += new Vector2(way, 0));
            // The pause lets the speed of the finger die down before the next move or the release.
            Host.Step(8);
        }

        Host.Release(at);
        Host.Step(60);
    }

    [Fact]
    public void ALongDragTurnsOnePage()
    {
        // 140 units plus the lead-in of 20 turn the page, while the 100 units plus lead-in of the
        // next pan fall back. The change list at the end therefore holds no entry for that pan.
        Pan(-70, -70);
        Assert.Equal((1, -400), (_pager.ActivePosition, _strip.Position.X));
        Pan(-50, -50);
        Assert.Equal(1, _pager.ActivePosition);
        // Once a drag has turned the page, releasing it doesn't turn another one.
        Pan(-150, -150);
        Assert.Equal(2, _pager.ActivePosition);
        Pan(70, 70);
        Assert.Equal([1, 2, 1], _pageChanges);
    }

    [Fact]
    public void AQuickFlickTurnsAPage()
    {
        // 60 units are fewer than a slow pan needs to turn a page, so here the speed must decide.
        Host.Drag(new(300, 400), new(240, 400), 4);
        Host.Step(60);
        Assert.Equal(1, _pager.ActivePosition);
        Host.Drag(new(240, 400), new(300, 400), 4);
        Host.Step(60);
        Assert.Equal(0, _pager.ActivePosition);
    }

    [Fact]
    public void ResistsDragsBeyondTheLastPage()
    {
        _pager.ActivePosition = 3.25f;
        _pager.SlowMove(new(-40, 0));
        // A move of 40 is 0.1 of a page. The numbers fit a step scaled by one minus the intended
        // overscroll over the soft limit: 1 - 0.35 / 0.5 = 0.3, so 0.03 is added. That factor
        // reaches zero at 0.4, where the repeated moves below come to rest.
        Assert.Equal(3.28f, _pager.ActivePosition, 0.0001f);
        for (var i = 0; i < 100; i++)
            _pager.SlowMove(new(-40, 0));
        Assert.Equal(3.4f, _pager.ActivePosition, 0.001f);
        // There is no page after the last, so this returns from the overscroll to page 3.
        _pager.MoveToNext();
        Host.Step(60);
        Assert.Equal(3, _pager.ActivePosition);
    }

    /// <summary>
    /// Without easing in, two pages take 0.5 seconds apiece. Easing in shortens the same way to
    /// 0.85 seconds.
    /// </summary>
    [Theory]
    [InlineData(2, true, 0.85f)]
    [InlineData(2, false, 1)]
    public void AMovementHasItsDurationAndEvents(int to, bool easeIn, float seconds)
    {
        List<string> events = [];
        _pager.OnPositionChangeBegin.AddListener(at => events.Add($"begin {at}"));
        _pager.OnPositionChangeEnd.AddListener(at => events.Add($"end {at}"));
        var start = Host.Stage.Clock.Time;
        _pager.MoveToPosition(to, easeIn, animated: true, () => events.Add("complete"));
        Host.StepUntil(() => _pager.MovementOver);
        Assert.Equal(seconds, Host.Stage.Clock.Time - start, 0.05);
        // The callback runs before the end event, so code in it acts while listeners still await
        // the end.
        Assert.Equal(["begin 0", "complete", "end 2"], events);
    }

    [Fact]
    public void ResizingMovesThePages()
    {
        _pager.MoveToPosition(2, easeIn: false, animated: false);
        _pager.Rect.Size = new(300, 800);
        Host.Step();
        // The position stays at page 2, so the strip moves to -2 × 300 and page 3 to 3 × 300. The
        // step before lets the new size take effect.
        Assert.Equal((-600, 900), (_strip.Position.X, _pager.Pages[3].Position.X));
    }

    [Fact]
    public void RemovingPagesKeepsOneVisible()
    {
        _pager.MoveToPosition(3, easeIn: false, animated: false);
        _pager.Initialize([.. _pager.Pages.Take(2)]);
        // Position 3 no longer exists, so the pager falls back to the last page left, at once and
        // without a step.
        Assert.Equal((1, 1), (_pager.ActivePosition, _pager.CurrentPageIndex));
    }
}
