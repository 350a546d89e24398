using SkiaSharp;

namespace Window.Tests;

/// <summary>Uses the gallery in a real window, and checks its pictures.</summary>
public sealed class WindowTests : IDisposable
{
    private readonly VirtualScreen _screen = new();

    public void Dispose() => _screen.Dispose();

    [Fact]
    public void OpensPagesGoesBackAndResizes()
    {
        using var window = _screen.Open("Gallery");
        Assert.Equal((412, 892), (window.Area.Width, window.Area.Height));
        window.WaitFor(IsList, "the list");

        window.Click(200, 100);
        window.WaitFor(p => !IsList(p), "a page");
        window.Do("key", "Escape");
        window.WaitFor(IsList, "the list again");

        window.Resize(700, 500);
        window.WaitFor(p => p.Width == 700 && IsWhite(p, 650, 100), "a wider list");
        window.Hide();
        window.Show();
        window.WaitFor(p => IsWhite(p, 650, 100), "the list after a pause");
        Assert.Equal((0, ""), (window.End(), window.Errors));
    }

    [Fact]
    public void APageCanRotateTheWindow()
    {
        using var window = _screen.Open("Gallery", "machine");
        window.WaitFor(p => IsButton(p, 40, 110), "the page");
        window.Click(200, 110);
        window.WaitFor(p => (p.Width, p.Height) == (892, 412) && IsButton(p, 40, 110), "a window wider than high");

        window.Resize(450, 690);
        // A surface of 450 × 207 in the middle, with black bars above and below.
        window.WaitFor(
            p => p.Height == 690 && p.GetPixel(225, 100) is { Red: 0, Green: 0, Blue: 0 } && IsButton(p, 40, 286),
            "bars");
        window.Click(200, 415);
        window.WaitFor(p => p.Height == 690 && IsButton(p, 40, 45), "the whole window again");
    }

    /// <summary>Otherwise, desktops show a busy pointer for some seconds more.</summary>
    [Fact]
    public void TellsTheDesktopThatItHasStarted()
    {
        _screen.Settings["DESKTOP_STARTUP_ID"] = "mail-7-\"Gallery\"_TIME1";
        using var window = _screen.Open("Gallery");
        var text = "";
        window.WaitFor(_ => (text += _screen.ReadMessages()).Contains('\0'), "a message");
        Assert.Equal(@"remove: ID=""mail-7-\""Gallery\""_TIME1""", text.TrimEnd('\0'));
    }

    /// <summary>Whether the list is shown, whose first row is a white card on a slightly darker page.</summary>
    private static bool IsList(SKBitmap picture) =>
        IsWhite(picture, 300, 100) && !IsWhite(picture, 5, 100) && !IsWhite(picture, 200, 20);

    private static bool IsButton(SKBitmap picture, int x, int y) =>
        picture.GetPixel(x, y) is { Red: > 150, Blue: < 100 };

    private static bool IsWhite(SKBitmap picture, int x, int y) => picture.GetPixel(x, y) == SKColors.White;
}
