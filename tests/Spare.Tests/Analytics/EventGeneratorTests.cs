/*
 * Checks the components that turn members of other objects into the parameters of an analytics
 * event. A parameter names a source and a member, which is read when the generator is triggered.
 * The events arrive at Target, set as the global target by the constructor, and Take returns and
 * clears them.
 */
using Orvo.Remoting.Analytics;
using Orvo.UI.Visual;
using static System.FormattableString;

namespace Spare.Tests;

public sealed class EventGeneratorTests : StageTest
{
    private readonly Target _target = new();
    private readonly ScrollView _view = new() { Content = LongContent(2000) };

    public EventGeneratorTests()
    {
        Analytics.SetTarget(_target);
        Show(new SceneObject("View") { At(0, 0, 400, 500), _view, new SceneObject("Content") { _view.Content } });
    }

    private AnalyticsEventGenerator Generator(params IReadOnlyList<ParameterSource> parameters) =>
        new() { EventType = "picked", Parameters = parameters };

    /// <summary>
    /// Parameters without a source are read from the generator itself, which holds the value and
    /// context given to Trigger.
    /// </summary>
    [Fact]
    public void ReadsParametersFromMembersAndContext()
    {
        Hidden source = new();
        Page.Add(source);
        var generator = Generator(
            new() { Id = "secret", Source = source, FieldName = "Secret" },
            new() { Id = "value", FieldName = "GetValue" },
            new() { Id = "context", FieldName = "Context" }, new() { Id = "page", Source = Page, FieldName = "Name" });
        generator.Trigger("song", "list");
        Assert.Equal("picked secret=41 value=song context=list page=Page", _target.Take());
        // With its source gone, the whole event is dropped and one error names the member; the
        // parameters that could still be read are not sent alone.
        source.Destroy();
        generator.Trigger("song", "list");
        Assert.Contains("'Secret'", Assert.Single(Errors()));
        Assert.Equal("", _target.Take());
        var names = EventGeneratorBehaviour.GetAccessibleFields(typeof(Hidden)).ToList();
        Assert.Contains(("Secret", typeof(int)), names);
        Assert.Contains(("Object", typeof(SceneObject)), names);
        Assert.DoesNotContain(names, static member => member.Name == nameof(GetHashCode));
    }

    [Fact]
    public void SendsANumberOrAnEmptyValue()
    {
        AnalyticsEventGeneratorFromInt generator = new()
        {
            EventType = "turned", Parameters = [new() { Id = "value", FieldName = "Value" }],
        };
        generator.OnReceiveValue(3);
        // Triggered without a value, it sends an empty one and not the 3 from before.
        generator.Trigger();
        Assert.Equal("turned value=3, turned value=", _target.Take());
        // Two parameters with the same id give an error and no event: the next Take returns just
        // "seen".
        var twice = Generator(new() { Id = "a", FieldName = "Value" }, new() { Id = "a", FieldName = "Value" });
        twice.Trigger();
        Assert.Single(Errors());
        AdhocEventGenerator adhoc = new() { Parameters = [new() { Id = "page", Source = Page, FieldName = "Name" }] };
        adhoc.TrackEventOfType("seen");
        Assert.Equal("seen page=Page", _target.Take());
    }

    /// <summary>
    /// The starting position is reported once, with y=1 at the top. A shift of 10 in content made
    /// with 2000 is too small to report, a move to the middle is not. The 70 steps leave time for a
    /// report.
    /// </summary>
    [Fact]
    public void ReportsScrollingOnlyAfterAMovement()
    {
        Page.Add(new ScrollAnalytics { TargetScrollRect = _view, Identifier = "songs" });
        Host.Step(70);
        Assert.Equal("scroll id=songs x=0 y=1", _target.Take());
        _view.Content.Position += new Vector2(0, 10);
        Host.Step(70);
        Assert.Equal("", _target.Take());
        _view.NormalisedPosition = new(0, 0.5f);
        Host.Step(70);
        Assert.Equal("scroll id=songs x=0 y=0.5", _target.Take());
    }

    private IEnumerable<string> Errors() =>
        Host.Log.Where(static line => line.Level == LogLevel.Error).Select(static line => line.Text);

    private class Base : Component
    {
        /// <summary>
        /// Private and declared in the base class, while the source is a Hidden. Reflection on a
        /// derived type doesn't return such members, so the base types have to be searched too. On
        /// a page with one child it gives 41.
        /// </summary>
        private int Secret() => 40 + Object.Children.Count;
    }

    private sealed class Hidden : Base;

    private sealed class Target : IAnalytics
    {
        private readonly List<string> _heard = [];

        public string Take()
        {
            var all = string.Join(", ", _heard);
            _heard.Clear();
            return all;
        }

        /// <summary>
        /// Formatted invariantly, so 0.5 has a point in any culture; null becomes empty text.
        /// </summary>
        public void Track(string name, Dictionary<string, object?> parameters) =>
            _heard.Add(string.Join(' ', [name, .. parameters.Select(static p => Invariant($"{p.Key}={p.Value}"))]));

        public void View(string name) => _heard.Add($"view {name}");

        public void Subview(string name) { }

        public void SetSuperParameter(string name, object? value) { }

        public void SetProperty(string name, object? value) { }
    }
}
