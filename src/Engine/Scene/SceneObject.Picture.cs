using SkiaSharp;

namespace Engine;

public sealed partial class SceneObject
{
    private SKRect _pictureBounds;
    private bool _pictureBoundsKnown;

    /// <summary>Keeps the picture of this tree, for one that often moves as a whole.</summary>
    public bool IsCachedLayer
    {
        get => CachedLayer is not null;
        set
        {
            if (value == IsCachedLayer)
                return;
            CachedLayer?.Release();
            CachedLayer = value ? new CachedLayer(this) : null;
            Stage.Current?.Renderer.InvalidateOrder(this);
        }
    }

    /// <summary>To be told when all children move one way while the object moves back as far, so that nobody sees it:
    /// the kept picture then stays good.</summary>
    public void ShiftCachedLayer(Vector2 way) => CachedLayer?.Shift(way);

    internal CachedLayer? CachedLayer { get; private set; }

    /// <summary>What the graphics on this object and below it cover, in the rectangle's coordinates. Empty: nothing to
    /// draw.</summary>
    internal SKRect PictureBounds
    {
        get
        {
            if (!_pictureBoundsKnown)
            {
                _pictureBounds = VisibleBounds.Of(this);
                _pictureBoundsKnown = true;
            }

            return _pictureBounds;
        }
    }

    /// <summary>Something here reaches further, or less far, than before.</summary>
    internal void InvalidatePictureBounds()
    {
        // While an object's bounds are known, so are those of all below it.
        for (var at = this; at is { _pictureBoundsKnown: true }; at = at.Parent)
            at._pictureBoundsKnown = false;
    }
}
