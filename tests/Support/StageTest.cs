namespace Support;

/// <summary>Tests an empty page in a headless host. A test fails if an exception was logged that it didn't
/// expect.</summary>
public abstract class StageTest : IDisposable
{
    /// <summary>As many stereo frames as the echo reference keeps.</summary>
    private static readonly float[] Silence = new float[1 << 19];

    protected HeadlessHost Host { get; } = new() { Timeout = TimeSpan.FromSeconds(0.25) };

    protected SceneObject Page { get; } = new("Page") { new Canvas() };

    /// <summary>Returns the exceptions that were logged since the last call. Those are expected, and don't fail the
    /// test.</summary>
    protected IReadOnlyList<LogLine> TakeExceptions() => Host.DrainExceptions();

    /// <summary>Removes what the test has left outside the stage. Called while the stage still runs.</summary>
    protected virtual void CleanUp() { }

    public void Dispose()
    {
        // Drawing the last state must not fail either.
        if (Stage.Current == Host.Stage)
            Host.Capture();
        CleanUp();
        Host.Dispose();
        // The next test must not use the loudspeaker's echo path learned in this one, nor hear its last sound.
        Cairnel.EchoReference.Application.DeviceNames = "";
        Cairnel.EchoReference.Application.Write(Silence);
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

    /// <summary>A rectangle given from the upper left corner, y down.</summary>
    protected static RectNode At(float x, float y, float width, float height) =>
        new() { Anchor = new(0, 1), Pivot = new(0, 1), Position = new(x, -y), SizeDelta = new(width, height) };

    /// <summary>The rectangle of content that scrolls vertically.</summary>
    protected static RectNode LongContent(float height) =>
        new() { AnchorMin = new(0, 1), AnchorMax = new(1, 1), Pivot = new(0.5f, 1), SizeDelta = new(0, height) };

    /// <summary>The rectangle of content that scrolls horizontally.</summary>
    protected static RectNode WideContent(float width) =>
        new() { AnchorMin = new(0, 0), AnchorMax = new(0, 1), Pivot = new(0, 0.5f), SizeDelta = new(width, 0) };

    /// <summary>Converts a point given from the upper left corner to surface pixels, whose y points up.</summary>
    protected static Vector2 FromTopLeft(float x, float y) => new(x, 892 - y);
}
