using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>Measures the window, and the part of it that shows the surface.</summary>
internal sealed unsafe class WindowArea(SDL_Window* window)
{
    private readonly WindowOrientation _orientation = new();
    private SurfaceOrientation _requestedOrientation;
    private SDL_Rect _surfaceArea;

    /// <summary>The part of the window that shows the surface, in the window's pixels.</summary>
    public SDL_Rect SurfaceArea => _surfaceArea;

    /// <summary>Finds out the size that the surface should have, and the display pixels per logical pixel.</summary>
    public void Measure(out (int Width, int Height) pixels, out float density)
    {
        int width, height;
        SDL_GetWindowSizeInPixels(window, &width, &height);
        density = Math.Max(0.5f, SDL_GetWindowDisplayScale(window));
        pixels = _requestedOrientation.FitInto(Math.Max(1, width), Math.Max(1, height));
        _surfaceArea = new()
        {
            x = (width - pixels.Width) / 2, y = (height - pixels.Height) / 2, w = pixels.Width, h = pixels.Height,
        };
    }

    /// <summary>Returns how far a notch or round corners of the screen reach into the surface.</summary>
    public Padding MeasureSafeArea()
    {
        SDL_Rect safe;
        if (!SDL_GetWindowSafeArea(window, &safe))
            return default;
        var pixels = SDL_GetWindowPixelDensity(window);
        return new(
            Math.Max(0, safe.x * pixels - _surfaceArea.x), Math.Max(0, safe.y * pixels - _surfaceArea.y),
            Math.Max(0, _surfaceArea.x + _surfaceArea.w - (safe.x + safe.w) * pixels),
            Math.Max(0, _surfaceArea.y + _surfaceArea.h - (safe.y + safe.h) * pixels));
    }

    /// <summary>Whether a page has given the window another orientation than the user did.</summary>
    public bool IsRotated => _orientation.IsRotated;

    /// <summary>Resizes the window for a page that needs this orientation. Returns false if it was requested
    /// already.</summary>
    public bool RequestOrientation(SurfaceOrientation orientation)
    {
        if (_requestedOrientation == orientation)
            return false;
        _requestedOrientation = orientation;
        if (WindowPlacement.IsSizedBySystem(window))
        {
            _orientation.Reset();
            return true;
        }

        int width, height;
        SDL_GetWindowSize(window, &width, &height);
        var screen = ScreenAreas.Find(SDL_GetDisplayForWindow(window));
        var maxSize = screen is null ? (int.MaxValue, int.MaxValue) : (screen.Value.w, screen.Value.h);
        var newSize = _orientation.ChangeOrientation(orientation, width, height, maxSize);
        if (newSize == (width, height))
            return true;
        int x, y;
        SDL_GetWindowPosition(window, &x, &y);
        SDL_SetWindowSize(window, newSize.Width, newSize.Height);
        // The middle stays where it is, as far as the screen has room.
        if (screen is { } area)
        {
            SDL_SetWindowPosition(
                window,
                WindowOrientation.KeepMiddle(x, width, newSize.Width, area.x, area.w),
                WindowOrientation.KeepMiddle(y, height, newSize.Height, area.y, area.h));
        }

        return true;
    }

    /// <summary>Converts from the window's coordinates to surface pixels with the origin at the bottom left.</summary>
    public Vector2 ToSurface(float x, float y)
    {
        var pixels = SDL_GetWindowPixelDensity(window);
        return new(x * pixels - _surfaceArea.x, _surfaceArea.h - (y * pixels - _surfaceArea.y));
    }

    /// <summary>Converts a rectangle of the surface to the window's coordinates.</summary>
    public SDL_Rect ToWindow(RectNode rect)
    {
        var corners = rect.WorldCorners();
        var pixels = SDL_GetWindowPixelDensity(window);
        return new()
        {
            x = (int)((corners[1].X + _surfaceArea.x) / pixels),
            y = (int)((_surfaceArea.h - corners[1].Y + _surfaceArea.y) / pixels),
            w = (int)((corners[3].X - corners[1].X) / pixels),
            h = (int)((corners[1].Y - corners[3].Y) / pixels),
        };
    }
}
