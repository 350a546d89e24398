namespace Tirro.Practice;

/// <summary>Aligns scaled content to the top of its parent in portrait, and to the middle on a wide screen.</summary>
internal sealed class TopAligned : Component, ISizeListener
{
    /// <summary>The width and height of the content. Only their ratio matters.</summary>
    public required Vector2 ContentSize { get; init; }

    public void SizeChanged()
    {
        if (Object.Parent?.Get<RectNode>() is not { Width: > 0 } parent)
            return;
        var freeHeight = Math.Max(0, parent.Height - ContentSize.Y * parent.Width / ContentSize.X);
        var width = Stage.Running.Surface.Width;
        var height = Stage.Running.Surface.Height;
        var bottomMargin = height > width ? freeHeight : freeHeight / 2;
        Rect.SetOffsets(new(0, bottomMargin), new(0, bottomMargin - freeHeight));
    }

    protected override void EnableStep() => SizeChanged();
}
