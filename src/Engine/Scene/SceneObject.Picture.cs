using SkiaSharp;

namespace Engine;

// What the renderer keeps about the object.
public sealed partial class SceneObject
{
    private SKRect _pictureBounds;
    private bool _arePictureBoundsKnown;

    /// <summary>Whether the tree is drawn into a picture of its own, which is reused. Worth it for a tree that often
    /// moves as a whole.</summary>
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

    /// <summary>Keeps the cached picture valid when all children were moved by this much and the object back by as
    /// much, so that nothing has moved on the screen.</summary>
    public void ShiftCachedLayer(Vector2 offset) => CachedLayer?.Shift(offset);

    internal CachedLayer? CachedLayer { get; private set; }

    /// <summary>What the graphics of this tree cover, in the rectangle's coordinates. Empty if there is nothing to
    /// draw.</summary>
    internal SKRect PictureBounds
    {
        get
        {
            if (!_arePictureBoundsKnown)
            {
                _pictureBounds = VisibleBounds.Calculate(this);
                _arePictureBoundsKnown = true;
            }

            return _pictureBounds;
        }
    }

    /// <summary>Called when a graphic of this tree covers more or less than before.</summary>
    internal void InvalidatePictureBounds()
    {
        // While an object's bounds are known, so are those of all below it.
        for (var ancestor = this; ancestor is { _arePictureBoundsKnown: true }; ancestor = ancestor.Parent)
            ancestor._arePictureBoundsKnown = false;
    }
}
