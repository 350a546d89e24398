namespace Orvo.Tests.Ui;

public sealed class TransitionTests : StageTest
{
    private readonly List<string> _events = [];
    private readonly TransitionController _controller = new();
    private readonly TimedTransitionDriver _timed = new();
    private readonly ContinuousTransitionDriver _finger = new();
    private readonly View _a;
    private readonly View _b;
    private readonly View _c;

    public TransitionTests()
    {
        (_a, _b, _c) = (CreateView("a", true), CreateView("b", false), CreateView("c", false));
        Show(new SceneObject("Controller") { _controller, _timed, _finger }, _a.Object, _b.Object, _c.Object);
    }

    private View CreateView(string name, bool presented)
    {
        View view = new() { Presented = presented };
        view.OnDidAppear.AddListener(() => _events.Add($"{name} came"));
        view.OnDidDisappear.AddListener(() => _events.Add($"{name} went"));
        view.OnCancelAppear.AddListener(() => _events.Add($"{name} stayed away"));
        view.OnCancelDisappear.AddListener(() => _events.Add($"{name} stayed"));
        _ = new SceneObject(name) { RectNode.Fill(), new Group(), view };
        return view;
    }

    private void StartTransition(View from, View to, BasicTransition by, ITransitionDriver driver) => _controller.Transition(
        by.DismissalAnimator(from, to), by.PresenterAnimator(to, from), driver, ended => _events.Add($"{ended}"));

    private static (bool Active, bool Visible, bool Interactive) StateOf(View view) =>
        (view.Active, view.Visible, view.Interactive);

    private string[] TakeEvents()
    {
        string[] heard = [.. _events];
        _events.Clear();
        return heard;
    }

    [Fact]
    public void SlidesFromOneViewToAnother()
    {
        Assert.Equal((false, false, false), StateOf(_b));
        StartTransition(_a, _b, new SlideTransition(), _timed);
        Host.Step(6);
        Assert.Empty(TakeEvents());
        Assert.Equal((true, true, false), StateOf(_a));
        Assert.InRange(_b.RectTransform!.Position.X, 1, 411);
        Host.Step(20);
        Assert.Equal(["a went", "b came", "True"], TakeEvents());
        Assert.Equal((false, false, false), StateOf(_a));
        Assert.Equal((true, true, true), StateOf(_b));
        Assert.Equal((Vector2.Zero, Vector2.Zero), (_a.RectTransform!.Position, _b.RectTransform!.Position));
    }

    [Theory]
    [InlineData(0.49f, false)]
    [InlineData(0.5f, true)]
    public void ReleasingADragCompletesBeyondTheMiddle(float phase, bool goes)
    {
        foreach (var transition in new BasicTransition[] { new FadeTransition(), new SlideTransition() })
        {
            StartTransition(_a, _b, transition, _finger);
            _finger.Continue(phase);
            Host.Step(30);
            Assert.Empty(TakeEvents());
            _finger.Release();
            Host.Step(30);
            Assert.Equal(goes ? ["a went", "b came", "True"] : ["a stayed", "b stayed away", "False"], TakeEvents());
            Assert.Equal((goes, goes, goes), StateOf(_b));
            Assert.Equal((!goes, !goes, !goes), StateOf(_a));
            if (goes)
                StartTransition(_b, _a, new FadeTransition(), new ImmediateTransitionDriver());
            TakeEvents();
        }
    }

    [Fact]
    public void QuickTransitionsEndWithOneActiveView()
    {
        StartTransition(_a, _b, new FadeTransition(), _timed);
        Host.Step(3);
        StartTransition(_b, _c, new FadeTransition(), new TimedTransitionDriver());
        Assert.Equal(["a went", "b came", "True"], TakeEvents());
        Host.Step(3);
        _controller.Enabled = false;
        Assert.Equal(["b went", "c came", "True"], TakeEvents());
        Assert.Equal([false, false, true], new[] { _a, _b, _c }.Select(static view => view.Active && view.Interactive));
        StartTransition(_c, _a, new FadeTransition(), new ImmediateTransitionDriver());
        Assert.Equal(["c went", "a came", "True"], TakeEvents());
        Assert.Equal((true, true, true), StateOf(_a));
    }

    [Theory]
    [InlineData("DidDisappear", true)]
    [InlineData("UpdateDisappear", true)]
    [InlineData("UpdateAppear", false)]
    [InlineData("DidAppear", false)]
    public void AFailingViewLeavesAUsableOne(string step, bool goes)
    {
        FailingView failing = new() { Step = step, Presented = goes };
        Host.Stage.Scenes.Find("Controller")!.Parent!.Add(
            new SceneObject("failing") { RectNode.Fill(), new Group(), failing });
        Host.Step();
        View from = goes ? failing : _a, to = goes ? _b : failing;
        StartTransition(from, to, new FadeTransition(), _timed);
        Host.Step(30);
        Assert.Single(TakeExceptions());
        Assert.Equal("True", TakeEvents()[^1]);
        Assert.Equal((true, true, true), StateOf(to));
        StartTransition(to, _c, new FadeTransition(), new TimedTransitionDriver());
        Host.Step(30);
        Assert.Equal((true, true, true), StateOf(_c));
    }

    private sealed class FailingView : View
    {
        public required string Step { get; init; }

        public override void UpdateAppear(float phase) => Fail(nameof(UpdateAppear), phase);

        public override void UpdateDisappear(float phase) => Fail(nameof(UpdateDisappear), phase);

        public override void DidAppear(bool animated)
        {
            base.DidAppear(animated);
            Fail(nameof(DidAppear));
        }

        public override void DidDisappear(bool animated)
        {
            base.DidDisappear(animated);
            Fail(nameof(DidDisappear));
        }

        private void Fail(string step, float phase = 1)
        {
            if (step == Step && phase > 0.3f)
                throw new InvalidOperationException(step);
        }
    }

    [Fact]
    public void SelectsTheTransitionByThePairOfViews()
    {
        BasicTransition fade = new FadeTransition { ConfiguredDriver = _timed };
        BasicTransition plain = new TransitionAtOnce();
        BasicTransition first = new SlideTransition();
        TransitionMatrix matrix = new()
        {
            DefaultPresentTransition = plain, DefaultDismissTransition = fade,
            ViewMappings = [new(_b) { PresentFromViews = [new(null, first), new(_a, null), new(_a, first)] }],
        };
        Assert.Same(first, matrix.FindBestPresenterTransition(_b, null));
        Assert.Same(plain, matrix.FindBestPresenterTransition(_b, _a));
        Assert.Same(fade, matrix.FindBestDismissalTransition(_b, _a));
        Assert.Same(_timed, matrix.Driver(_b, _a));
    }

    private sealed class TransitionAtOnce : BasicTransition
    {
        public override ITransitionDriver Driver(View? view, View? source) => new ImmediateTransitionDriver();

        public override ITransitionAnimator? PresenterAnimator(View view, View? source) => null;

        public override ITransitionAnimator? DismissalAnimator(View view, View? target) => null;
    }
}
