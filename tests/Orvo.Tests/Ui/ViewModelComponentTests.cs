namespace Orvo.Tests.Ui;

using Orvo.Core;

public sealed class ViewModelComponentTests : StageTest
{
    private sealed class View : StringViewModelComponent
    {
        public List<string?> Shown { get; } = [];

        public IMutableObservable<string?>? Installs { get; init; }

        protected override void EnableStep()
        {
            if (Installs is not null)
                Model = Installs;
            base.EnableStep();
        }

        protected override void ModelDidUpdate(string? newValue)
        {
            Shown.Add(newValue);
            base.ModelDidUpdate(newValue);
        }
    }

    private sealed class Source(string? text) : ReactiveDataSource<string>
    {
        public int Requests { get; private set; }

        protected override IMutableObservable<string>? InitializeData()
        {
            Requests++;
            return text is null ? null : new Observable<string>(text);
        }
    }

    [Fact]
    public void AViewFollowsItsModelWhileItIsEnabled()
    {
        View view = new();
        Show(new SceneObject("View") { view });
        Assert.Equal(("", false), (view.Value, view.HasModel));
        view.SetValue("a");
        Assert.Equal(["", "a"], view.Shown);
        view.Enabled = false;
        view.SetValue("b");
        Assert.Equal(2, view.Shown.Count);
        view.Enabled = true;
        view.SetValue("c");
        Assert.Equal(["", "a", "b", "c"], view.Shown);
        var former = new Observable<string?>("x");
        view.Observable = former;
        view.Observable = former;
        view.Object.Destroy();
        Host.Step();
        former.Value = "y";
        Assert.Equal(["", "a", "b", "c", "x"], view.Shown);
    }

    [Fact]
    public void AModelSetInTheEnableStepIsReportedOnce()
    {
        Observable<string?> model = new("a");
        View view = new() { Installs = model };
        Show(new SceneObject("View") { view });
        model.Value = "b";
        Assert.Equal(["a", "b"], view.Shown);
    }

    [Fact]
    public void FindsTheFirstMatchingDataSource()
    {
        Source empty = new(null);
        View script = new();
        Show(
            new SceneObject("Here") { script, new Source("first"), new Source("second") },
            new SceneObject("There") { empty });
        ReactiveDataSource.Obtain(script, out IObservable<string>? model);
        Assert.Equal("first", model?.Value);
        Assert.Equal((null, null, 2), (empty.Data, empty.Data, empty.Requests));
        var error = Assert.Throws<AggregateException>(() => DataSource<Observable<int>>.ObtainFor(script));
        Assert.StartsWith("Data Source for ", error.Message);
        Assert.NotNull(error.InnerException);
    }
}
