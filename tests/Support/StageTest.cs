namespace Support;

/// <summary>A headless host with a white page; an exception line that no test expected fails it.</summary>
public abstract class StageTest : IDisposable
{
    protected HeadlessHost Host { get; } = new() { Timeout = TimeSpan.FromSeconds(0.25) };

    protected SceneObject Page { get; } = new("Page") { new Canvas() };

    /// <summary>The exceptions that were logged so far; reading them is expecting them.</summary>
    protected IReadOnlyList<LogLine> TakeExceptions() => Host.DrainExceptions();

    /// <summary>What a test leaves behind elsewhere, while the stage still runs.</summary>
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

    /// <summary>Shows the page with these objects.</summary>
    protected void Show(params IEnumerable<SceneObject> objects)
    {
        foreach (var shown in objects)
            Page.Add(shown);
        Host.Stage.Scenes.Load("Test", Page);
        Host.Step();
    }

    /// <summary>From the upper left corner, y down.</summary>
    protected static RectNode At(float x, float y, float width, float height) =>
        new() { Anchor = new(0, 1), Pivot = new(0, 1), Position = new(x, -y), SizeDelta = new(width, height) };

    /// <summary>Content for a view that scrolls down.</summary>
    protected static RectNode LongContent(float height) =>
        new() { AnchorMin = new(0, 1), AnchorMax = new(1, 1), Pivot = new(0.5f, 1), SizeDelta = new(0, height) };

    /// <summary>Content for a view that scrolls across.</summary>
    protected static RectNode WideContent(float width) =>
        new() { AnchorMin = new(0, 0), AnchorMax = new(0, 1), Pivot = new(0, 0.5f), SizeDelta = new(width, 0) };

    /// <summary>A place given from the upper left corner, in surface pixels.</summary>
    protected static Vector2 Down(float x, float y) => new(x, 892 - y);
}
