using System.Buffers.Binary;
using System.Diagnostics;
using System.IO.MemoryMappedFiles;
using SkiaSharp;

namespace Window.Tests;

/// <summary>A virtual screen with a mouse and a keyboard that the test controls.</summary>
public sealed class VirtualScreen : IDisposable
{
    private readonly Process _server;
    private readonly string _display;
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("screen-");
    private readonly MemoryMappedViewAccessor _pixels;
    private readonly ScreenConnection _connection;

    public VirtualScreen(int width = 1280, int height = 1000)
    {
        // -noreset, because the next client might find no server during a reset. GLX is disabled because nothing uses
        // OpenGL, and it doubles the starting time.
        _server = Process.Start(new ProcessStartInfo(
            "Xvfb",
            [
                "-displayfd", "1", "-screen", "0", $"{width}x{height}x24", "-nolisten", "tcp", "-noreset", "-nocursor",
                "-extension", "GLX", "-fbdir", _folder.FullName,
            ])
        {
            RedirectStandardOutput = true, RedirectStandardError = true,
        })!;
        _display = ":" + _server.StandardOutput.ReadLine();
        _connection = new(_display);
        // The program stores its window position there, which must not apply to another screen.
        Settings["XDG_DATA_HOME"] = _folder.FullName;
        using var file = MemoryMappedFile.CreateFromFile(Path.Combine(_folder.FullName, "Xvfb_screen0"));
        _pixels = file.CreateViewAccessor();
    }

    /// <summary>Additional environment variables for the started programs.</summary>
    public Dictionary<string, string> Settings { get; } = [];

    /// <summary>Starts a program of this solution, and waits for its window.</summary>
    public ProgramWindow Open(string program, params string[] arguments) => OpenUntil(program, program, arguments);

    /// <summary>Starts a program, and waits for a window with this title.</summary>
    public ProgramWindow OpenUntil(string title, string program, params string[] arguments)
    {
        ProcessStartInfo start =
            new(Path.Combine(AppContext.BaseDirectory, program), arguments) { RedirectStandardError = true };
        start.Environment["DISPLAY"] = _display;
        // The program would prefer another window system if there is one.
        start.Environment["SDL_VIDEO_DRIVER"] = "x11";
        foreach (var (name, value) in Settings)
            start.Environment[name] = value;
        return new(this, Process.Start(start)!, title);
    }

    /// <summary>Runs xdotool with these arguments, to move, press and type.</summary>
    public string RunXdotool(params string[] words)
    {
        ProcessStartInfo start = new("xdotool", words) { RedirectStandardOutput = true, RedirectStandardError = true };
        start.Environment["DISPLAY"] = _display;
        using var tool = Process.Start(start)!;
        var answer = tool.StandardOutput.ReadToEnd();
        tool.WaitForExit();
        return answer.Trim();
    }

    /// <summary>Finds a visible window by its title, or returns 0.</summary>
    public nint Find(string title) => _connection.Find(title);

    /// <summary>Returns the text that programs have sent to the desktop since the last call.</summary>
    public string ReadMessages() => _connection.ReadMessages();

    /// <summary>Returns the position and size of a window, or null if it is closed.</summary>
    public SKRectI? FindWindowArea(nint window) => _connection.PlaceOf(window);

    /// <summary>Returns a live picture of a part of the screen. It reads the server's framebuffer file, which has a
    /// header, a colour table and the pixels.</summary>
    public SKBitmap ReadPixels(SKRectI area)
    {
        var (headLength, width, height, colours) = (Word(0), Word(4), Word(5), Word(19));
        using SKBitmap screen = new();
        SKBitmap part = new();
        screen.InstallPixels(
            new(width, height, SKColorType.Bgra8888, SKAlphaType.Opaque),
            _pixels.SafeMemoryMappedViewHandle.DangerousGetHandle() + headLength + 12 * colours);
        screen.ExtractSubset(part, area);
        return part;

        int Word(int index) => BinaryPrimitives.ReverseEndianness(_pixels.ReadInt32(4 * index));
    }

    public void Dispose()
    {
        _pixels.Dispose();
        _connection.Dispose();
        _server.Kill();
        _server.WaitForExit();
        _server.Dispose();
        _folder.Delete(recursive: true);
    }
}
