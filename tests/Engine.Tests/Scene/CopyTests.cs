/*
 * Checks what SceneObject.Copy takes over and what it redirects. Part holds references in several
 * forms, such as a property, an array, a list and event listeners, so the first test can see that
 * those into the copied tree lead to the copies while others stay as they are. The second test
 * compares a copy that keeps its local placement with one that keeps its world placement.
 */
namespace Engine.Tests;

public sealed class CopyTests : StageTest
{
    private readonly List<string> _events = [];

    [Fact]
    public void ACopyRefersToItsOwnParts()
    {
        Part outside = new() { Hear = _events.Add };
        Part inner = new() { Hear = _events.Add, Title = "inner" };
        Part original = new()
        {
            Hear = _events.Add, Title = "outer", Friend = inner, Others = [inner, outside], Parts = { inner },
            Told = { inner.Tell, () => _events.Add($"lambda {inner.Object.Path}") },
        };
        SceneObject tree = new("tree")
        {
            Layer = "front", Tag = "card",
        };
        tree.Add(original);
        tree.Add(new SceneObject("inner") { inner });
        Show(new SceneObject("outside") { outside }, tree);
        // Unlike the two listeners given at creation, this one is added later and is absent from
        // the events the copy raises.
        original.Told.AddListener(() => _events.Add("listener"));
        original.Count();
        original.Title = "changed";

        var copy = tree.Copy();
        var part = copy.Get<Part>()!;
        var child = copy.Children[0].Get<Part>()!;
        Assert.Equal(("tree(Clone)", "front", "card"), (copy.Name, copy.Layer, copy.Tag));
        // Title has a public setter and arrives with its current value; Counted has a private one
        // and starts at 0 again.
        Assert.Equal(("changed", 0), (part.Title, part.Counted));
        Assert.Same(child, part.Friend);
        Assert.Equal([child, outside], part.Others);
        Assert.Equal([child], part.Parts);
        part.Told.Raise();
        // Both paths name the clone, so even the variable captured by the lambda was redirected to
        // the copied inner part.
        Assert.Equal(["told /Page/tree(Clone)/inner", "lambda /Page/tree(Clone)/inner"], _events);
    }

    [Fact]
    public void ACopyKeepsItsLocalOrWorldPosition()
    {
        SceneObject original = new("original") { At(10, 20, 30, 40) };
        SceneObject elsewhere = new("elsewhere") { At(100, 100, 200, 200) };
        Show(original, elsewhere);
        elsewhere.Rect.Scale = new(2);
        var placed = original.Copy(elsewhere);
        // The local place of (10, 20) is kept, and the new parent's scale of 2 turns it into 20 to
        // the right and 40 down.
        Assert.Equal(elsewhere.Rect.WorldCorners()[1] + new Vector2(20, -40), placed.Rect.WorldCorners()[1]);
        var kept = original.Copy(elsewhere, keepWorldTransform: true);
        Assert.Equal(original.Rect.WorldCorners(), kept.Rect.WorldCorners());
        Assert.True(kept.ActiveInTree);
    }

    private sealed class Part : Component
    {
        public required Action<string> Hear { get; set; }
        public string Title { get; set; } = "";
        public Part? Friend { get; init; }
        public Part[] Others { get; set; } = [];
        public List<Part> Parts { get; } = [];
        public SceneEvent Told { get; } = [];
        public int Counted { get; private set; }

        public void Count() => Counted++;

        public void Tell() => Hear($"told {Object.Path}");
    }
}
