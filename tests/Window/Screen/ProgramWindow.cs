using System.Diagnostics;
using SkiaSharp;

namespace Window.Tests;

public sealed class ProgramWindow : IDisposable
{
    private static readonly TimeSpan LongestWait = TimeSpan.FromSeconds(60);

    private readonly VirtualScreen _screen;
    private readonly Process _process;
    private readonly nint _id;

    public ProgramWindow(VirtualScreen screen, Process process, string title)
    {
        (_screen, _process) = (screen, process);
        // The system's sound libraries write warnings there, such as "[W][12.3] pw.conf".
        _process.ErrorDataReceived += (_, line) =>
            Errors += line.Data is ['[', ..] || IsLate(line.Data) ? "" : line.Data;
        _process.BeginErrorReadLine();
        nint id = 0;
        Wait(() => (id = _screen.Find(title)) != 0, "the window");
        _id = id;
    }

    /// <summary>The errors that the program has printed so far.</summary>
    public string Errors { get; private set; } = "";

    /// <summary>The position and size of the window on the screen.</summary>
    public SKRectI Area =>
        _screen.FindWindowArea(_id) ?? throw new InvalidOperationException($"The window is gone. {Errors}");

    public SKBitmap Picture() => _screen.ReadPixels(Area);

    /// <summary>Clicks at a position, counted from the window's upper left corner.</summary>
    public void Click(int x, int y) => Do("mousemove", $"{Area.Left + x}", $"{Area.Top + y}", "click", "1");

    public void Do(params string[] words) => _screen.RunXdotool(words);

    public void Resize(int width, int height) => Do("windowsize", $"{_id}", $"{width}", $"{height}");

    public void Hide() => Do("windowunmap", "--sync", $"{_id}");

    public void Show() => Do("windowmap", "--sync", $"{_id}");

    /// <summary>Waits until the picture meets a condition.</summary>
    public void WaitFor(Func<SKBitmap, bool> look, string what) => Wait(() =>
    {
        using var picture = Picture();
        return look(picture);
    }, what);

    /// <summary>Asks the program to end, as the system does at a shutdown. Returns the exit code.</summary>
    public int End()
    {
        Process.Start("kill", ["-TERM", $"{_process.Id}"]).WaitForExit();
        return _process.WaitForExit(LongestWait)
            ? _process.ExitCode
            : throw new TimeoutException("The program does not end.");
    }

    public void Dispose()
    {
        if (!_process.HasExited)
            // The system may show the message in another process.
            _process.Kill(entireProcessTree: true);
        _process.WaitForExit();
        _process.Dispose();
    }

    /// <summary>Whether a line only says that an operation takes long, which is normal on a busy machine.</summary>
    private static bool IsLate(string? line) => line?.StartsWith("Warning: ", StringComparison.Ordinal) == true
        && (line.Contains("[ServiceManager] Pending") || line.Contains("timed out") || line.Contains("took too long"));

    private void Wait(Func<bool> condition, string what)
    {
        for (var watch = Stopwatch.StartNew(); !condition(); Thread.Sleep(50))
        {
            if (watch.Elapsed > LongestWait)
                throw new TimeoutException($"Waited in vain for {what}. {Errors}");
        }
    }
}
