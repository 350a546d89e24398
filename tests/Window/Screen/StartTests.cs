using SkiaSharp;

namespace Window.Tests;

/// <summary>Starts the application in a real window.</summary>
public sealed class StartTests : IDisposable
{
    private readonly VirtualScreen _screen = new();
    private readonly CheckServer _checks = new();
    private readonly DirectoryInfo _data = Directory.CreateTempSubdirectory("start-");

    public void Dispose()
    {
        _checks.Dispose();
        _screen.Dispose();
        _data.Delete(recursive: true);
    }

    [Fact]
    public void TheSplashScreenShowsThatItWaitsForTheNetwork()
    {
        using var window = _screen.Open("Tirro", ["--data", _data.FullName, .. _checks.Arguments]);
        window.WaitFor(p => IsSplash(p) && !HasStatus(p), "the splash");
        window.WaitFor(p => IsSplash(p) && HasStatus(p), "its status line");
        _checks.IsOpen = true;
        window.WaitFor(p => !IsSplash(p) && p.GetPixel(206, 372).Red > 200, "the first page");
        Assert.Equal(0, window.End());
    }

    /// <summary>A learner who starts the program by its icon sees no terminal, so errors have to be shown in a
    /// window.</summary>
    [Theory]
    [InlineData("icuuc", "Tirro")]
    [InlineData("ssl", "Tirro can't start")]
    public void ShowsAWindowWhenASystemLibraryIsMissing(string library, string title)
    {
        // The system searches this folder first.
        var missing = _data.CreateSubdirectory("missing");
        foreach (var version in Enumerable.Range(0, 150).Select(static n => $".{n}").Append("").Append(".1.1"))
            File.WriteAllText(Path.Combine(missing.FullName, $"lib{library}.so{version}"), "");
        _screen.Settings["LD_LIBRARY_PATH"] = missing.FullName;
        using var window = _screen.OpenUntil(title, "Tirro", "--data", _data.FullName);
        Assert.DoesNotContain("Exception", window.Errors);
    }

    /// <summary>Whether the splash screen is shown, by the dark sound hole in its middle.</summary>
    private static bool IsSplash(SKBitmap picture) =>
        picture.GetPixel(110, 372) is { Red: > 15 and < 60, Blue: < 40 } && picture.GetPixel(20, 372).Red > 200;

    private static bool HasStatus(SKBitmap picture) =>
        Enumerable.Range(130, 150).Any(x => picture.GetPixel(x, 825) is { Red: < 120 });
}
