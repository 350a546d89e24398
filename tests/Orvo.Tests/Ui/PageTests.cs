/*
 * Checks that a view which builds its page from a factory keeps the model while the page comes and
 * goes, and that showing content can activate its host. Open creates the view for a visibility
 * mode, and the nested page reports its life cycle to a static list.
 */
namespace Orvo.Tests.Ui;

public sealed class PageTests : StageTest
{
    private sealed class CounterLink : ReactiveLink<int, string>
    {
        public sealed class View : SceneView;

        public sealed class Page : Content
        {
            /// <summary>
            /// Static because the page is made inside the content factory, before a test can reach
            /// the instance; Open clears it so that runs don't mix.
            /// </summary>
            public static List<string> Told { get; } = [];

            protected override void WakeStep() => Told.Add($"wake {SceneData}");

            protected override void ModelDidUpdate(int newValue) => Told.Add($"{newValue}");

            protected override void DestroyStep()
            {
                // Read before the base call. The expected entry "gone False " shows that model and
                // scene data are already detached here.
                Told.Add($"gone {HasModel} {SceneData}");
                base.DestroyStep();
            }
        }
    }

    private readonly SceneObject _parent = new("Parent") { RectNode.Fill() };

    private CounterLink.View Open(VisibilityAndActiveStatus mode, bool active = true)
    {
        CounterLink.Page.Told.Clear();
        CounterLink.View view = new()
        {
            SceneData = "data",
            ViewContainer = new()
            {
                Content = static () => new SceneObject("Page") { new CounterLink.Page() }, ContentParent = _parent,
                VisibilityMode = mode,
            },
        };
        Show(new SceneObject("View", active) { view }, _parent);
        return view;
    }

    [Fact]
    public void TheModelSurvivesRecreatedContent()
    {
        var view = Open(VisibilityAndActiveStatus.ShowWhenEnabled);
        var content = view.ContentViewObject!.Get<CounterLink.Page>()!;
        content.Swap(static n => n + 5);
        // Delivers the batched change now, so that "5" is recorded before the page is destroyed.
        MutableObservable.ApplyUpdateBatch();
        view.Enabled = false;
        Assert.Empty(_parent.Children);
        var error = Assert.Throws<InvalidOperationException>(() => content.SetValue(1));
        Assert.EndsWith(" must have a model in place before it is accessed.", error.Message);
        view.Enabled = true;
        // The second page wakes with 5 and not 0, because the value lives in the view and outlasts
        // the page.
        Assert.Equal(["wake data", "0", "5", "gone False ", "wake data", "5"], CounterLink.Page.Told);
        Assert.Equal(5, view.Value);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ShowingContentActivatesItsHost(bool isActiveAtFirst)
    {
        var view = Open(
            VisibilityAndActiveStatus.ShowWhenEnabled | VisibilityAndActiveStatus.ActivateHostWhenShown,
            isActiveAtFirst);
        view.ShowContent = false;
        // Hiding must deactivate the host and empty the parent, whichever state the host started
        // in.
        Assert.Equal((false, 0), (view.Object.Active, _parent.Children.Count));
        view.ShowContent = true;
        Assert.Equal((true, 1), (view.Object.Active, _parent.Children.Count));
    }
}
