using SkiaSharp;

namespace Engine;

/// <summary>Reuses the tiles of cached layers, since the first write to new memory takes longer than most
/// drawing.</summary>
internal sealed class TilePool : IDisposable
{
    public const int Width = 512;
    public const int Height = 256;

    private readonly Stack<Tile> _spare = new();

    /// <summary>How many unused tiles are kept: enough for a page that covers the surface, with some horizontal
    /// lists.</summary>
    private static int MaxTiles
    {
        get
        {
            const int lists = 5;
            var surface = Stage.Running.Surface;
            return (surface.Width + Width - 1) / Width * ((surface.Height + Height - 1) / Height + lists);
        }
    }

    /// <summary>Returns a tile. It still has its old content.</summary>
    public Tile Rent() => _spare.TryPop(out var spare) ? spare : new Tile();

    public void Return(Tile tile)
    {
        if (_spare.Count < MaxTiles)
            _spare.Push(tile);
        else
            tile.Dispose();
    }

    /// <summary>Allocates a tile ahead of the next page. Returns false if there are enough.</summary>
    public bool AllocateSpare()
    {
        if (_spare.Count >= MaxTiles)
            return false;
        Tile tile = new();
        tile.Surface.Canvas.Clear(SKColors.Transparent);
        _spare.Push(tile);
        return true;
    }

    public void Dispose()
    {
        while (_spare.TryPop(out var tile))
            tile.Dispose();
    }

    public sealed class Tile : IDisposable
    {
        public Tile()
        {
            using var pixels = Surface.PeekPixels();
            Picture = SKImage.FromPixels(pixels);
        }

        public SKSurface Surface { get; } = OffScreenSurface.Create(Width, Height);

        /// <summary>The tile's pixels as an image that isn't copied. Drawing the surface itself would copy them
        /// first.</summary>
        public SKImage Picture { get; }

        public void Dispose()
        {
            Picture.Dispose();
            Surface.Dispose();
        }
    }
}
