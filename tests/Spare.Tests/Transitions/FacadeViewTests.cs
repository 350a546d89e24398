/*
 * Follows a view that creates its content from a template when it is shown and destroys it after
 * it was left. Source lies beside the view and supplies the song name, and Content writes the
 * calls it receives into a shared list. The stack is driven by hand: Continue sets the phase of a
 * running transition, Finish completes it and Release lets go of it. After such a call the host
 * must step, since content and views change over the next frames.
 */
namespace Spare.Tests;

public sealed class FacadeViewTests : StageTest
{
    /// <summary>
    /// Static because the template creates Content without a reference to the test. The
    /// constructor, which runs anew for every test, therefore has to empty it.
    /// </summary>
    private static readonly List<string> Events = [];

    private readonly TransitionController _transitions = new();
    private readonly ContinuousTransitionDriver _driver = new();
    private readonly StackNavigationController _stack;
    private readonly View _root = new();
    private readonly FacadeView<Content, Source> _facade;

    public FacadeViewTests()
    {
        Events.Clear();
        _facade = new() { ContentTemplate = MakeContent };
        _stack = new()
        {
            TransitionController = _transitions, InitialView = _root,
            DefaultTransition = new SlideTransition { ConfiguredDriver = _driver },
        };
        Page.Add(new SceneObject("Root") { RectNode.Fill(), new Group(), _root });
        Page.Add(new SceneObject("Facade")
        {
            RectNode.Fill(), new Group(), _facade, new Source(), new SnapshotMixin(),
        });
        Show(new SceneObject("Stack") { _transitions, _driver, _stack.DefaultTransition, _stack });
        Host.Stage.Scenes.Persistent.Add(new SceneObject("System") { new EngineFirst(), new EngineLast() });
        Host.Step();
    }

    /// <summary>
    /// Its field has the same name as the one in Content, whose own value starts empty. The event
    /// "first Lantern Bay" thus proves that the value was handed over before the first appearance.
    /// </summary>
    private sealed class Source : LinkedBehaviour
    {
        [LinkedField] public string Song = "Lantern Bay";
    }

    private sealed class Content : LinkedBehaviour, IViewable
    {
        [LinkedField] public string Song = "";

        public void PrepareFirstAppear() => Events.Add($"first {Song}");

        public void PrepareAppear() => Events.Add("prepare");

        public void WillAppear(bool animated) => Events.Add("will");

        /// <summary>
        /// The phase updates stay out of the list, because their number depends on the frames and
        /// would make the expected order unstable.
        /// </summary>
        public void UpdateAppear(float phase) { }

        public void CancelAppear(bool animated) => Events.Add("cancel");

        public void DidAppear(bool animated) => Events.Add("did");

        public void WillDisappear(bool animated) => Events.Add("leaving");

        public void UpdateDisappear(float phase) { }

        public void CancelDisappear(bool animated) => Events.Add("stays");

        public void DidDisappear(bool animated) => Events.Add("left");

        protected override void StartStep() => Events.Add("start");

        protected override void DestroyStep() => Events.Add("gone");
    }

    /// <summary>
    /// The inner part starts 100 to the side and moves evenly, so its place can be computed from
    /// the phase. The red background fills the view, which lets the snapshot be recognised by a
    /// single pixel.
    /// </summary>
    private static SceneObject MakeContent()
    {
        SceneObject part = new("Part");
        AssetAnimationProperty way = new(PropertyType.LocalX, 100) { AppearEase = Ease.Linear };
        part.Add(new AssetAnimationConfiguration { Asset = part, Props = [way] });
        return new("Content")
        {
            RectNode.Fill(), new RoundedImage { Colour = Colour.Parse("#FF0000") }, new Content(),
            new ViewContentAnimator { AssetAnimationContainers = [part] }, part,
        };
    }

    [Fact]
    public void TheContentExistsWhileItsViewIsShown()
    {
        // The content starts before it is told to appear, so its linked fields and components are
        // ready in PrepareFirstAppear.
        _stack.PushViewImmediate(_facade);
        Host.Step();
        Assert.Equal(["start", "first Lantern Bay", "prepare", "will", "did"], Events);
        Events.Clear();
        _stack.PopViewImmediate();
        // Destruction follows the end of the disappearance, so "gone" comes last and Content is
        // null only after these frames.
        Host.Step(2);
        Assert.Equal(["leaving", "left", "gone"], Events);
        Assert.Null(_facade.Content);
    }

    [Fact]
    public void AnInternalTransitionMovesPartsOfTheContent()
    {
        // The transition is chosen by the view being left, here _root. A second stack is needed
        // since the first one slides whole views, but both use the same driver.
        InternalTransition inside = new() { ConfiguredDriver = _driver };
        ComplexTransition byOrigin = new() { Mappings = [new(_root, inside)] };
        TransitionController transitions = new();
        StackNavigationController stack = new() { TransitionController = transitions, DefaultTransition = byOrigin };
        Page.Add(new SceneObject("Inside") { transitions, stack });
        stack.PushViewImmediate(_root);
        stack.PushViewAnimated(_facade);
        // At half the way the part stands at 100 * (1 - 0.5) = 50, while the view itself must stay
        // at 0.
        _driver.Continue(0.5f);
        Host.Step();
        var part = _facade.Content!.Object.Children.Single().Rect;
        Assert.Equal((50, 0), (part.Position.X, _facade.Rect.Position.X));
        _driver.Finish();
        Host.Step(30);
        Assert.Equal((0, _facade), (part.Position.X, stack.CurrentView));
        var animator = _facade.Content.Object.Get<ViewContentAnimator>()!;
        // Runs the animator without any navigation: leaving ends at 100, arriving at 0.
        foreach (var (comes, place) in new[] { (false, 100), (true, 0) })
        {
            animator.IsPresenting = comes;
            animator.Begin();
            animator.Apply(1);
            Assert.Equal(place, part.Position.X);
            Assert.Equal((comes, !comes), (animator.IsAppearing, animator.IsDisappearing));
        }
    }

    [Fact]
    public void AViewCanBeShownAgainAtOnce()
    {
        _stack.PushViewImmediate(_facade);
        Host.Step();
        // No frame passes between the two calls, so the removal of the old content must not hit
        // the view that is shown again.
        _stack.PopViewImmediate();
        _stack.PushViewImmediate(_facade);
        Host.Step(2);
        Assert.True(_facade is { Active: true, Interactive: true, Content.Object.Active: true });
    }

    [Fact]
    public void ASnapshotReplacesTheContentDuringATransition()
    {
        _stack.PushViewImmediate(_facade);
        Host.Step(2);
        _stack.PopViewAnimated();
        Host.Step();
        _driver.Continue(0.4f);
        Host.Step();
        // A null would fail too, so the content must still exist and only be switched off. The red
        // pixel at column 400, row 400 of the 412 wide picture then comes from the snapshot.
        Assert.False(_facade.Content?.Object.Active);
        Assert.Equal(new Colour32(255, 0, 0), Host.Stage.Surface.Capture().GetPixels()[400 * 412 + 400]);
        // Letting go at 0.4 turns the transition back, so the facade has to be usable again with
        // its real content.
        _driver.Release();
        Host.Step(30);
        Assert.True(_facade is { Interactive: true, Content.Object.Active: true });
    }

    [Fact]
    public void QuickNavigationLeavesOneActiveView()
    {
        // The fixed seed makes the 400 rounds repeatable. Two of three changes are animated, and
        // with 0 to 3 frames between rounds many begin while another is still running.
        Random random = new(5);
        for (var round = 0; round < 400; round++)
        {
            if (_stack.Children.Count > 1)
                _stack.PopView(random.Next(3) > 0);
            else
                _stack.PushView(_facade, random.Next(3) > 0);
            _driver.Continue(random.NextSingle());
            if (random.Next(2) == 0)
                _driver.Release();
            Host.Step(random.Next(4));
            // Only about one round in four is checked, so that several changes can pile up before
            // things come to rest.
            if (random.Next(4) > 0)
                continue;
            // Without Finish a transition that wasn't released would stay at its phase, and the
            // states below would never settle.
            _driver.Finish();
            Host.Step(30);
            var isThere = _stack.CurrentView == _facade;
            Assert.Equal((isThere, !isThere), (IsAlive(_facade), IsAlive(_root)));
            Assert.Equal(isThere, _facade.Content is { Object.ActiveInTree: true });
        }

        static bool IsAlive(View view) => view is { Active: true, Visible: true, Interactive: true };
    }
}
