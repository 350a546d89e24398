using System.Globalization;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>Keeps the window's position and size for the next start.</summary>
internal sealed unsafe class WindowPlacement(SDL_Window* window, string folder)
{
    private const string FileName = "window";
    private const string Maximised = "maximised";
    private const string Unplaced = "unplaced";
    private const float TitleBarHeight = 36;

    /// <summary>How many pixels of a window must be on a screen, so that the user can drag it back.</summary>
    private const int MinVisible = 100;

    /// <summary>How long the window must keep new bounds before they are saved. A window that is being maximised has
    /// its new size before it is reported as maximised.</summary>
    private const double SettleSeconds = 0.5;

    /// <param name="Scale">The display scale for which the size was saved.</param>
    /// <param name="IsPlaced">Whether the position was known.</param>
    private sealed record SavedBounds(SDL_Rect Bounds, float Scale, bool IsPlaced, bool IsMaximised);

    /// <summary>The bounds that the window was opened with.</summary>
    private readonly SDL_Rect _openedBounds = Measure(window);

    /// <summary>The bounds that were saved before this start. The window is smaller now if the screen is.</summary>
    private readonly SavedBounds? _formerBounds = ReadSavedBounds(folder);

    /// <summary>The bounds to save: the last ones that the user has given the window while it wasn't
    /// maximised.</summary>
    private SDL_Rect _normalBounds;

    private SDL_Rect _latestBounds;
    private double _latestBoundsSince;
    private string? _savedText;
    private bool _isFull;
    private bool _isFullRequested;

    /// <summary>Whether the window fills the screen. A change takes effect between two frames, since a picture that is
    /// on its way still has the old size.</summary>
    public bool IsFullScreen { get => _isFullRequested; set => _isFullRequested = value; }

    /// <summary>Whether the system determines the window's size, so that it can't be changed here.</summary>
    public static bool IsSizedBySystem(SDL_Window* window) =>
        (SDL_GetWindowFlags(window) & (SDL_WindowFlags.SDL_WINDOW_MAXIMIZED | SDL_WindowFlags.SDL_WINDOW_FULLSCREEN
            | SDL_WindowFlags.SDL_WINDOW_MINIMIZED)) != 0;

    /// <summary>Opens a hidden window with the position and size that were saved. The first time it gets the preferred
    /// size, or the largest of that shape that fits the screen.</summary>
    public static SDL_Window* Open(string title, Vector2 preferredSize, string folder)
    {
        var saved = ReadSavedBounds(folder);
        var bounds = saved?.Bounds ?? default;
        var display = saved is null ? SDL_GetPrimaryDisplay() : SDL_GetDisplayForRect(&bounds);
        var scale = Math.Max(1, SDL_GetDisplayContentScale(display));
        if (saved is null)
        {
            bounds = CalculateDefaultBounds(preferredSize, scale);
        }
        else
        {
            bounds.w = (int)Math.Round(bounds.w * scale / saved.Scale);
            bounds.h = (int)Math.Round(bounds.h * scale / saved.Scale);
            // After a change of the scale, the window could hang over the edge of the screen.
            var isPlaced = saved.IsPlaced && Math.Abs(scale - saved.Scale) < 0.01f;
            bounds = MoveOntoScreen(bounds, ScreenAreas.FindAll(), (int)(TitleBarHeight * scale), isPlaced);
        }

        var window = SDL_CreateWindow(
            title, bounds.w, bounds.h,
            SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY
            | SDL_WindowFlags.SDL_WINDOW_HIDDEN
            | (saved?.IsMaximised == true ? SDL_WindowFlags.SDL_WINDOW_MAXIMIZED : 0));
        if (window is null)
            throw new NoScreenException(SDL_GetError());
        if (saved is not null)
            SDL_SetWindowPosition(window, bounds.x, bounds.y);
        const int minSize = 280;
        SDL_SetWindowMinimumSize(window, (int)(minSize * scale), (int)(minSize * scale));
        return window;
    }

    /// <summary>Moves and shrinks a window so that it can be seen, since screens come and go between two
    /// starts.</summary>
    /// <param name="isPlaced">Whether the window keeps its position if that can be seen. Otherwise it is
    /// centred.</param>
    public static SDL_Rect MoveOntoScreen(
        SDL_Rect window, IReadOnlyList<SDL_Rect> screens, int titleBar, bool isPlaced = true)
    {
        if (screens.Count == 0)
            return window;
        var screen = screens.MaxBy(screen => OverlapArea(window, screen));
        // If the window was left on a larger screen, perhaps only an edge of it can be seen on this one.
        var isVisible = isPlaced && OverlapArea(window, screen) > (long)window.w * window.h / 3;
        var (width, height) = (Math.Min(window.w, screen.w), Math.Min(window.h, screen.h - titleBar));
        if (!isVisible)
        {
            window.x = screen.x + (screen.w - width) / 2;
            window.y = screen.y + (screen.h - height) / 2;
        }

        // One that had to shrink fills the screen, so no part of it may hang over the edge.
        if (width < window.w)
            window.x = screen.x;
        if (height < window.h)
            window.y = screen.y + titleBar;
        return new()
        {
            x = Math.Clamp(window.x, screen.x + MinVisible - width, screen.x + screen.w - MinVisible),
            y = window.y < screen.y ? screen.y + titleBar : Math.Min(window.y, screen.y + screen.h - MinVisible),
            w = width, h = height,
        };
    }

    /// <summary>Applies <see cref="IsFullScreen"/> and reads the window's bounds. Called between two frames.</summary>
    /// <param name="isRotated">Whether a page has changed the window's orientation, which isn't saved.</param>
    public void Update(double now, bool isRotated)
    {
        if (_isFull != _isFullRequested)
        {
            _isFull = _isFullRequested;
            SDL_SetWindowFullscreen(window, _isFull);
        }

        var bounds = Measure();
        if (!AreEqual(bounds, _latestBounds))
        {
            _latestBounds = bounds;
            _latestBoundsSince = now;
        }
        else if (now - _latestBoundsSince > SettleSeconds && !isRotated && !IsSizedBySystem(window))
        {
            _normalBounds = bounds;
        }
    }

    /// <summary>Called when the window has begun or ceased to fill the screen.</summary>
    public void OnFullScreenChanged(bool isFull) => _isFull = _isFullRequested = isFull;

    /// <summary>Writes position and size for the next start.</summary>
    public void Save(bool isRotated)
    {
        if (!isRotated && !IsSizedBySystem(window))
            _normalBounds = Measure();
        if (_normalBounds.w == 0)
            return;
        var (x, y, width, height) = (_normalBounds.x, _normalBounds.y, _normalBounds.w, _normalBounds.h);
        // Sizes are in pixels on some systems and in logical units on others.
        var scale = SDL_GetWindowDisplayScale(window) / SDL_GetWindowPixelDensity(window);
        // A small screen has moved and shrunk the window. On a larger one it is as before, unless the user changed it.
        if (_formerBounds is { } former)
        {
            if ((width, height) == (_openedBounds.w, _openedBounds.h))
            {
                width = (int)Math.Round(former.Bounds.w * scale / former.Scale);
                height = (int)Math.Round(former.Bounds.h * scale / former.Scale);
            }

            if ((x, y) == (_openedBounds.x, _openedBounds.y) && Math.Abs(scale - former.Scale) < 0.01f)
                (x, y) = (former.Bounds.x, former.Bounds.y);
        }

        var text = string.Create(CultureInfo.InvariantCulture, $"{x} {y} {width} {height} {scale:0.##}");
        if ((SDL_GetWindowFlags(window) & SDL_WindowFlags.SDL_WINDOW_MAXIMIZED) != 0)
            text += " " + Maximised;
        // Wayland doesn't report positions.
        if (SDL_GetCurrentVideoDriver() == "wayland")
            text += " " + Unplaced;
        if (text == _savedText)
            return;
        try
        {
            DeviceFile.Write(folder, FileName, text);
            _savedText = text;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[Host] The window's position can't be saved: {error.Message}");
        }
    }

    private static SDL_Rect CalculateDefaultBounds(Vector2 size, float scale)
    {
        if (ScreenAreas.Find(SDL_GetPrimaryDisplay()) is { } area && area.h > 2 * TitleBarHeight * scale)
            scale = Math.Min(scale, Math.Min(area.w / size.X, (area.h - TitleBarHeight * scale) / size.Y));
        return new() { w = (int)(size.X * scale), h = (int)(size.Y * scale) };
    }

    private static SavedBounds? ReadSavedBounds(string folder)
    {
        try
        {
            var fields = DeviceFile.Read(folder, FileName)?.Split(' ') ?? [];
            float[] numbers =
                [.. fields.Take(5).Select(static word => float.Parse(word, CultureInfo.InvariantCulture))];
            return numbers is [var x, var y, > 0 and var width, > 0 and var height, > 0 and var scale]
                ? new(
                    new() { x = (int)x, y = (int)y, w = (int)width, h = (int)height }, scale,
                    !fields.Contains(Unplaced), fields.Contains(Maximised))
                : null;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or FormatException
            or OverflowException)
        {
            Log.Warning($"[Host] The window's saved position can't be read: {error.Message}");
            return null;
        }
    }

    private static long OverlapArea(SDL_Rect first, SDL_Rect second)
    {
        long width = Math.Min((long)first.x + first.w, (long)second.x + second.w) - Math.Max(first.x, second.x);
        long height = Math.Min((long)first.y + first.h, (long)second.y + second.h) - Math.Max(first.y, second.y);
        return Math.Max(0, width) * Math.Max(0, height);
    }

    private static bool AreEqual(SDL_Rect first, SDL_Rect second) =>
        (first.x, first.y, first.w, first.h) == (second.x, second.y, second.w, second.h);

    private SDL_Rect Measure()
    {
        var bounds = Measure(window);
        // KDE sometimes opens a window with its frame where its content should be. If that position were saved, the
        // window would be lower by its title bar after the next start.
        int top, left, bottom, right;
        return SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right)
            && (bounds.x - left, bounds.y - top) == (_openedBounds.x, _openedBounds.y)
            ? bounds with { x = _openedBounds.x, y = _openedBounds.y }
            : bounds;
    }

    private static SDL_Rect Measure(SDL_Window* window)
    {
        SDL_Rect bounds;
        SDL_GetWindowPosition(window, &bounds.x, &bounds.y);
        SDL_GetWindowSize(window, &bounds.w, &bounds.h);
        return bounds;
    }
}
