/*
 * Applies page, side panel and modal transitions directly, without a navigation controller. An
 * animator goes through Begin, Apply with phases from 0 to 1, and Finish, and positions and flags
 * are read between these calls. The modal test instead calls the mixins and watches the object
 * they cover.
 */
namespace Spare.Tests;

public sealed class PageTransitionTests : StageTest
{
    private View Add(string name, params IEnumerable<Component> more)
    {
        View view = new();
        SceneObject target = new(name) { RectNode.Fill(), new Group(), view };
        foreach (var part in more)
            target.Add(part);
        Show(target);
        return view;
    }

    /// <summary>
    /// A dismissed page moves the same way as the one that comes: from the top, the new page goes
    /// from -892 to 0 and the old one from 0 to 892.
    /// </summary>
    [Theory]
    [InlineData(PageTransition.Direction.PresentFromBottom, true, 892)]
    [InlineData(PageTransition.Direction.PresentFromTop, true, -892)]
    [InlineData(PageTransition.Direction.PresentFromTop, false, 892)]
    public void ShrinksAPageWhileItMoves(PageTransition.Direction way, bool comes, float away)
    {
        var view = Add("Page");
        PageTransition transition = new() { SlideDirection = way };
        var animator = comes ? transition.PresenterAnimator(view, null) : transition.DismissalAnimator(view, null);
        animator.Begin();
        List<(float, float)> seen = [];
        // The first quarter shrinks the page to 0.95, the middle half moves it and the last
        // quarter restores its scale. So it hasn't moved yet at 0.25 and has arrived at 0.75.
        foreach (var phase in new[] { 0, 0.25f, 0.75f, 1 })
        {
            animator.Apply(phase);
            seen.Add((view.Rect.Position.Y, view.Rect.Scale.X));
        }

        var (from, to) = comes ? (away, 0f) : (0f, away);
        Assert.Equal([(from, 1), (from, 0.95f), (to, 0.95f), (to, 1)], seen);
        // Finish puts the position back to zero even for a dismissed page, which is hidden
        // instead.
        animator.Finish();
        Assert.Equal((Vector2.Zero, comes), (view.Rect.Position, view.Visible));
    }

    [Fact]
    public void ADismissedPanelLeavesAStrip()
    {
        var view = Add("Panel page");
        SceneObject container = new("Container") { RectNode.Fill() };
        SceneObject wrapper = new("Strip", active: false) { RectNode.Fill() };
        RawImage strip = new();
        wrapper.Add(strip);
        SidePanelTransitionContext context = new() { Container = container, Wrapper = wrapper, StripImage = strip };
        Show(container, wrapper, new SceneObject("Context") { context });
        SidePanelTransition Go(SidePanelTransition.Direction way) => new() { Context = context, SlideDirection = way };

        var away = Go(SidePanelTransition.Direction.DismissToRight).DismissalAnimator(view, null);
        away.Begin();
        away.Apply(0.5f);
        Assert.Equal(0, container.Rect.Position.X);
        Host.Step();
        away.Apply(1);
        // On a stage 412 wide this leaves 50 of the container in sight.
        Assert.Equal(362, container.Rect.Position.X);
        away.Finish();
        // The strip takes the place of the container at the same position, so the real page can be
        // switched off.
        Assert.Equal((false, true, 362), (container.Active, wrapper.Active, wrapper.Rect.Position.X));

        var back = Go(SidePanelTransition.Direction.PresentFromRight).PresenterAnimator(view, null);
        back.Begin();
        back.Apply(0);
        // The way back swaps them at phase 0, before anything moves. At the end the strip has
        // given up its texture.
        Assert.Equal((true, false, 362), (container.Active, wrapper.Active, container.Rect.Position.X));
        back.Apply(1);
        back.Finish();
        Assert.Equal((Vector2.Zero, Vector2.One, null), (container.Rect.Position, container.Rect.Scale, strip.Texture));
    }

    [Fact]
    public void RestoresACoveredViewAfterTheLastModal()
    {
        SceneObject below = new("Below");
        Show(below);
        // Both modals cover the same object. It must stay hidden when the first one leaves,
        // because the second still covers it.
        ModalViewMixin[] modals = [new() { OccludedViews = [below] }, new() { OccludedViews = [below] }];
        foreach (var modal in modals)
            Add("Modal", modal, new SimpleAnimator());
        RouterSingleton.SetHistory(["song/", "songs/", "home/"], false);
        List<bool> seen = [];
        foreach (var step in new Action[]
        {
            () => modals[0].Appear(true), () => modals[1].Appear(false), () => modals[0].Disappear(true),
            modals[1].Object.Destroy,
        })
        {
            step();
            Host.Step(3);
            seen.Add(below.Active);
        }

        Assert.Equal([false, false, false, true], seen);
        Assert.False(modals[0].Object.Active);
    }
}
