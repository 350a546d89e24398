using SkiaSharp;

namespace Engine;

/// <summary>Pixels for parts of kept pictures. One picture hands them on to the next: memory that was never written to
/// costs more than what is drawn there.</summary>
internal sealed class TilePool : IDisposable
{
    public const int Width = 512;
    public const int Height = 256;

    private readonly Stack<Tile> _spare = new();

    /// <summary>As many as a page needs that covers the surface and has some lists on it that go across.</summary>
    private static int MaxTiles
    {
        get
        {
            const int lists = 5;
            var surface = Stage.Running.Surface;
            return (surface.Width + Width - 1) / Width * ((surface.Height + Height - 1) / Height + lists);
        }
    }

    /// <summary>What is on it stays until somebody draws.</summary>
    public Tile Rent() => _spare.TryPop(out var spare) ? spare : new Tile();

    public void Return(Tile tile)
    {
        if (_spare.Count < MaxTiles)
            _spare.Push(tile);
        else
            tile.Dispose();
    }

    /// <summary>One more, as long as another page would need it. False if there are enough.</summary>
    public bool Prepare()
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

        public SKSurface Surface { get; } = OffScreen.Create(Width, Height);

        /// <summary>The surface's own pixels: whoever draws a surface copies all of them first.</summary>
        public SKImage Picture { get; }

        public void Dispose()
        {
            Picture.Dispose();
            Surface.Dispose();
        }
    }
}
