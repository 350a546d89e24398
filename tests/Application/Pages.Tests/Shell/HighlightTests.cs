/*
 * Checks that the part of an address after '#' highlights the element of that name, and that names
 * are registered once. The highlighter puts a copy of the element and a marker into its layer and
 * takes the element itself out of sight until the next navigation. UIHighlightable keeps the names
 * that such a search uses.
 */
using Tirro.Shell;

namespace Pages.Tests;

public sealed class HighlightTests : StageTest
{
    private readonly SceneObject _layer = new("Layer") { RectNode.Fill() };

    /// <summary>
    /// Elements are 40 wide, so their middle is at x + 20: 50 for "Search" and 110 for "Filter".
    /// </summary>
    private static SceneObject Element(string name, float x) => new(name)
    {
        At(x, 100, 40, 20), new RoundedImage(), new UIHighlightable(),
    };

    [Fact]
    public void HighlightsTheElementNamedByTheAddress()
    {
        UIHighlighter highlighter = new()
        {
            HighlightLayer = _layer, CrossHairs = static () => new("Marker") { new RectNode() },
        };
        Show(Element("Search", 30), Element("Filter", 90), new("Highlighter") { highlighter }, _layer);
        // Skips children that are destroyed but still listed, so it can be called right after a
        // navigation without a step.
        string[] Shown() =>
            [.. _layer.Children.Where(static c => c.Exists).Select(static c => $"{c.Name} {c.Rect.WorldMiddle.X}")];

        // The name ends at the '?', so the query does not become part of it.
        highlighter.OnNavigation("play/#Search?page=2");
        Assert.Equal(["Search(Clone) 50", "Marker 50"], Shown());
        Assert.Null(Host.Stage.Scenes.Find("Search"));
        highlighter.OnNavigation("play/#Filter");
        Assert.Equal(["Filter(Clone) 110", "Marker 110"], Shown());
        // The element comes back once another one is highlighted. An unknown name highlights
        // nothing, but still clears the layer and brings "Filter" back.
        Host.WaitFor("Search");
        highlighter.OnNavigation("play/#Nothing");
        Assert.Empty(Shown());
        Host.WaitFor("Filter");
    }

    [Fact]
    public void ADuplicateNameIsLoggedAndIgnored()
    {
        var first = Element("Search", 30);
        var second = Element("Search", 90);
        Show(first, second);
        Assert.Contains(Host.Log, static line => line.Text.Contains("Duplicate found: Search"));
        // Removing the ignored element must not remove the name, which belongs to the first one.
        second.Destroy();
        Host.Step();
        Assert.Same(first, UIHighlightable.GetObjectByName("Search"));
    }
}
