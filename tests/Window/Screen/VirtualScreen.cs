using System.Diagnostics;
using SkiaSharp;

namespace Window.Tests;

/// A screen that nobody sees, with a mouse, a keyboard and a camera in the test's hands.
public sealed class VirtualScreen : IDisposable
{
    private readonly Process _server;
    private readonly string _display;

    public VirtualScreen(int width = 1280, int height = 1000)
    {
        // With a reset after each last client the next one may find nobody.
        _server = Process.Start(new ProcessStartInfo(
            "Xvfb", ["-displayfd", "1", "-screen", "0", $"{width}x{height}x24", "-nolisten", "tcp", "-noreset"])
        {
            RedirectStandardOutput = true, RedirectStandardError = true,
        })!;
        _display = ":" + _server.StandardOutput.ReadLine();
    }

    /// What the programs find in their environment beside the screen.
    public Dictionary<string, string> Settings { get; } = [];

    /// Starts a program of this solution in a window here, and waits until it is there.
    public ProgramWindow Open(string program, params string[] arguments)
    {
        ProcessStartInfo start =
            new(Path.Combine(AppContext.BaseDirectory, program), arguments) { RedirectStandardError = true };
        start.Environment["DISPLAY"] = _display;
        // Where the machine has another window system as well, the program would look there first.
        start.Environment["SDL_VIDEO_DRIVER"] = "x11";
        foreach (var (name, value) in Settings)
            start.Environment[name] = value;
        return new(this, Process.Start(start)!, program);
    }

    /// Moves, presses and types; see the manual of xdotool.
    public string Do(params string[] words)
    {
        ProcessStartInfo start = new("xdotool", words) { RedirectStandardOutput = true, RedirectStandardError = true };
        start.Environment["DISPLAY"] = _display;
        using var tool = Process.Start(start)!;
        var answer = tool.StandardOutput.ReadToEnd();
        tool.WaitForExit();
        return answer.Trim();
    }

    public SKBitmap Picture()
    {
        ProcessStartInfo start = new("import", ["-window", "root", "png:-"]) { RedirectStandardOutput = true };
        start.Environment["DISPLAY"] = _display;
        using var camera = Process.Start(start)!;
        using MemoryStream picture = new();
        camera.StandardOutput.BaseStream.CopyTo(picture);
        camera.WaitForExit();
        return SKBitmap.Decode(picture.ToArray());
    }

    public void Dispose()
    {
        _server.Kill();
        _server.WaitForExit();
        _server.Dispose();
    }
}
