namespace Spare;

/// <summary>Leaves space at an edge of the screen that is partly covered, for example by a camera. Its object needs a
/// layout element.</summary>
public sealed class UnsafeArea : LifecycleBehaviour
{
    private RectNode? _canvasRect;
    private Vector2 _lastCanvasSize = new(-1);

    /// <summary>An edge of the screen.</summary>
    public enum Edge
    {
        Top,
        Right,
        Bottom,
        Left,
    }

    public Edge ScreenEdge { get; init; }

    /// <summary>The smallest space, also if nothing is covered.</summary>
    public float MinSize { get; init; } = -1;

    private RectNode? CanvasRect => _canvasRect ??= Object.Parent?.GetAbove<Canvas>()?.Rect;

    protected override void WakeStep() => Refresh();

    protected override void UpdateStep()
    {
        if (CanvasRect is { } canvas && canvas.Size != _lastCanvasSize)
            Refresh();
    }

    private void Refresh()
    {
        if (CanvasRect is not { } canvas || Object.Get<LayoutElement>() is not { } element)
            return;
        _lastCanvasSize = canvas.Size;
        var surface = Stage.Running.Surface;
        var covered = ScreenEdge switch
        {
            Edge.Top => surface.SafeAreaInsets.Top,
            Edge.Right => surface.SafeAreaInsets.Right,
            Edge.Bottom => surface.SafeAreaInsets.Bottom,
            _ => surface.SafeAreaInsets.Left,
        };
        var size = Math.Max(MinSize, covered * canvas.Width / surface.Width);
        if (ScreenEdge is Edge.Top or Edge.Bottom)
        {
            element.Min = element.Min with { Y = size };
            element.Preferred = element.Preferred with { Y = size };
        }
        else
        {
            (element.Min, element.Preferred) = (element.Min with { X = size }, element.Preferred with { X = size });
        }
    }
}
