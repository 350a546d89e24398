namespace Support;

/// <summary>A headless host with a white page. The test fails if an exception is logged that it doesn't
/// expect.</summary>
public abstract class StageTest : IDisposable
{
    protected HeadlessHost Host { get; } = new() { Timeout = TimeSpan.FromSeconds(0.25) };

    protected SceneObject Page { get; } = new("Page") { new Canvas() };

    /// <summary>Returns the exceptions that were logged so far, which the test thereby expects.</summary>
    protected IReadOnlyList<LogLine> TakeExceptions() => Host.DrainExceptions();

    /// <summary>Called at the end of the test, while the stage still exists. Releases other resources.</summary>
    protected virtual void End() { }

    public void Dispose()
    {
        // Whatever a test ends with can be drawn.
        if (Stage.Current == Host.Stage)
            Host.Capture();
        End();
        Host.Dispose();
        // The next test has a loudspeaker that nobody knows.
        Cairnel.EchoReference.Application.DeviceNames = "";
        Assert.Empty(Host.DrainExceptions());
    }

    /// <summary>Shows a page with these objects.</summary>
    protected void Show(params IEnumerable<SceneObject> objects)
    {
        foreach (var shown in objects)
            Page.Add(shown);
        Host.Stage.Scenes.Load("Test", Page);
        Host.Step();
    }

    /// <summary>Places a rectangle by the distance from the upper left corner.</summary>
    protected static RectNode At(float x, float y, float width, float height) =>
        new() { Anchor = new(0, 1), Pivot = new(0, 1), Position = new(x, -y), SizeDelta = new(width, height) };

    /// <summary>Returns the content rectangle of a vertical scroll view.</summary>
    protected static RectNode LongContent(float height) =>
        new() { AnchorMin = new(0, 1), AnchorMax = new(1, 1), Pivot = new(0.5f, 1), SizeDelta = new(0, height) };

    /// <summary>Returns the content rectangle of a horizontal scroll view.</summary>
    protected static RectNode WideContent(float width) =>
        new() { AnchorMin = new(0, 0), AnchorMax = new(0, 1), Pivot = new(0, 0.5f), SizeDelta = new(width, 0) };

    /// <summary>Converts a position from the upper left corner to surface pixels, which are counted from
    /// below.</summary>
    protected static Vector2 Down(float x, float y) => new(x, 892 - y);
}
