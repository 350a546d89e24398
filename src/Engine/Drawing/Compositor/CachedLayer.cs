using SkiaSharp;

namespace Engine;

/// <summary>The cached picture of a tree that often moves as a whole. It is kept in tiles, so that after a move only
/// what comes into view is drawn.</summary>
internal sealed class CachedLayer(SceneObject owner) : IDrawable
{
    /// <summary>The largest origin, in the tree's units. Beyond it, floats lose too much precision.</summary>
    private const float MaxOrigin = 30_000;

    private readonly IncrementalRenderer _renderer = new() { MoveTolerance = 0.03f };
    private readonly Dictionary<(int X, int Y), TilePool.Tile> _tiles = [];
    private DrawnState _drawn;

    /// <summary>The scale and the rotation with which the tiles were drawn.</summary>
    private Matrix3x2 _transform;

    /// <summary>The scale and the rotation at the last call of <see cref="UpdateTransform"/>.</summary>
    private Matrix3x2 _previousTransform;

    /// <summary>The point of the tree that lies at the origin of the picture.</summary>
    private Vector2 _origin;

    /// <summary>The origin of the tile at (0, 0). A corner of the visible area, so that it needs as few tiles as
    /// possible.</summary>
    private SKPointI _tileOrigin;
    private bool _isScaleChanged;

    public ref DrawnState Drawn => ref _drawn;

    /// <summary>See <see cref="SceneObject.ShiftCachedLayer"/>.</summary>
    public void Shift(Vector2 offset) => _origin += offset;

    /// <summary>Returns the transformation from the layer's pixels to those of the target. It moves by whole pixels.
    /// While the tree is scaled or turned, the old picture is transformed; it is drawn sharply after that.</summary>
    public Matrix3x2 UpdateTransform(Matrix3x2 toPixels)
    {
        var scaling = toPixels with { M31 = 0, M32 = 0 };
        var isScaling = scaling != _transform && scaling != _previousTransform;
        _previousTransform = scaling;
        if (isScaling && _tiles.Count > 0 && IsSimilarScale(scaling) && Matrix3x2.Invert(_transform, out var toTree))
        {
            _isScaleChanged = false;
            Stage.Running.Renderer.RequestRedraw();
            return toTree * Matrix3x2.CreateTranslation(_origin) * toPixels;
        }

        _isScaleChanged = scaling != _transform || _origin.Length() > MaxOrigin;
        if (_isScaleChanged)
        {
            ReleaseTiles(SKRectI.Empty);
            _origin = Vector2.Zero;
        }

        _transform = scaling;
        return Matrix3x2.CreateTranslation(Vector2.Round(Vector2.Transform(_origin, toPixels)));
    }

    /// <summary>Updates the display list of the visible part, and draws what is missing or has changed.</summary>
    public void Update(SKRectI visible)
    {
        var toPicture = Matrix3x2.CreateTranslation(-_origin) * _transform;
        var bounds = DisplayList.PixelBounds(owner.PictureBounds, toPicture);
        if (_tiles.Count == 0)
            _tileOrigin = bounds.Location;
        visible = SKRectI.Intersect(visible, bounds);
        SKRectI tiles = new(
            ToTile(visible.Left - _tileOrigin.X, TilePool.Width), ToTile(visible.Top - _tileOrigin.Y, TilePool.Height),
            ToTile(visible.Right - 1 - _tileOrigin.X, TilePool.Width) + 1,
            ToTile(visible.Bottom - 1 - _tileOrigin.Y, TilePool.Height) + 1);
        var covered = SKRectI.Union(TileBounds(tiles.Left, tiles.Top), TileBounds(tiles.Right - 1, tiles.Bottom - 1));
        _renderer.Begin().BuildTree(owner, toPicture, covered);
        _renderer.Damage.Clear();
        _renderer.FindDamage(covered);
        ReleaseTiles(tiles);
        for (var y = tiles.Top; y < tiles.Bottom; y++)
        {
            for (var x = tiles.Left; x < tiles.Right; x++)
                DrawTile(x, y);
        }
    }

    public Graphic? HitTest(Vector2 pixel, List<Graphic>? all) => _renderer.List.HitTest(pixel, all);

    public bool AddDamage(Damage damage, in DrawItem item, SKRectI surface)
    {
        if (_isScaleChanged || item.Bounds != _drawn.Bounds)
            return false;
        foreach (var part in _renderer.Damage.Parts)
        {
            var moved = DisplayList.PixelBounds(part, item.Transform);
            if (moved.IntersectsWith(item.Bounds))
                damage.Add(SKRectI.Intersect(moved, item.Bounds), surface);
        }

        return true;
    }

    public void Draw(in DrawArea area)
    {
        using SKPaint? paint = area.Alpha < 1 ? new() { ColorF = new(0, 0, 0, area.Alpha) } : null;
        SKSamplingOptions sampling = new(_previousTransform == _transform ? SKFilterMode.Nearest : SKFilterMode.Linear);
        var visible = area.Canvas.LocalClipBounds;
        foreach (var ((x, y), tile) in _tiles)
        {
            SKRect bounds = TileBounds(x, y);
            if (visible.IntersectsWith(bounds))
                area.Canvas.DrawImage(tile.Picture, bounds.Location, sampling, paint);
        }
    }

    public void Release() => ReleaseTiles(SKRectI.Empty);

    /// <summary>Whether the scale differs so little that the old picture still looks good.</summary>
    private bool IsSimilarScale(Matrix3x2 linear) =>
        MathF.Abs(linear.GetDeterminant() / _transform.GetDeterminant()) is > 0.5f and < 2;

    private void DrawTile(int x, int y)
    {
        var bounds = TileBounds(x, y);
        if (!_tiles.TryGetValue((x, y), out var tile))
        {
            _tiles[(x, y)] = tile = Stage.GetState<TilePool>().Rent();
            DrawPart(tile, bounds, bounds);
            return;
        }

        foreach (var part in _renderer.Damage.Parts)
        {
            if (part.IntersectsWith(bounds))
                DrawPart(tile, bounds, SKRectI.Intersect(part, bounds));
        }
    }

    private void DrawPart(TilePool.Tile tile, SKRectI bounds, SKRectI part)
    {
        var canvas = tile.Surface.Canvas;
        canvas.Save();
        canvas.Translate(-bounds.Left, -bounds.Top);
        _renderer.Draw(canvas, part, SKColors.Transparent);
        canvas.Restore();
    }

    /// <summary>Releases all tiles outside this area.</summary>
    private void ReleaseTiles(SKRectI except)
    {
        foreach (var (index, tile) in _tiles)
        {
            if (except.Contains(index.X, index.Y))
                continue;
            Stage.GetState<TilePool>().Return(tile);
            _tiles.Remove(index);
        }
    }

    private SKRectI TileBounds(int x, int y) => SKRectI.Create(
        _tileOrigin.X + x * TilePool.Width, _tileOrigin.Y + y * TilePool.Height, TilePool.Width, TilePool.Height);

    private static int ToTile(int pixel, int size) => (int)MathF.Floor((float)pixel / size);
}
