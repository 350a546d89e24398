namespace Window.Tests;

/// <summary>The position and size of a window that is closed and opened again.</summary>
public sealed class WindowSizeTests : IDisposable
{
    private readonly VirtualScreen _screen = new();

    public void Dispose() => _screen.Dispose();

    [Fact]
    public void RestoresTheWindowSize()
    {
        using (var window = _screen.Open("Gallery"))
        {
            window.Resize(700, 500);
            window.WaitFor(static picture => picture.Width == 700, "the wider window");
            Assert.Equal(0, window.End());
        }

        using var next = _screen.Open("Gallery");
        Assert.Equal((700, 500), (next.Area.Width, next.Area.Height));
    }
}
