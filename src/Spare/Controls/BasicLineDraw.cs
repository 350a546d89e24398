namespace Orvo.UI.Visual;

/// <summary>A line through points in a unit square, which is stretched over the line's rectangle.</summary>
public sealed class BasicLineDraw : BasicUIComponent, ISizeListener
{
    private readonly List<Vector2> _points = [];

    public required Line Line { get; init; }

    public void AddPoint(Vector2 point) => _points.Add(point);

    public void DrawLines() =>
        Line.Points = [.. _points.Select(point => Vector2.Clamp(point, Vector2.Zero, Vector2.One) * Line.Rect.Size)];

    public void SizeChanged()
    {
        if (Line.Points.Count > 0)
            DrawLines();
    }

    /// <summary>Converts a point to a position, relative to the middle of the container's lower edge.</summary>
    public static Vector2 Convert01ToPosition(Vector2 position, Vector2 size) =>
        (Vector2.Clamp(position, Vector2.Zero, Vector2.One) - new Vector2(0.5f, 0)) * size;

    /// <summary>Places a marker on the line. It has to be anchored to the middle of the container's lower
    /// edge.</summary>
    public static void PlaceAt01(RectNode rectangle, Vector2 position, Vector2 containerSize) =>
        rectangle.Position = Convert01ToPosition(position, containerSize);

    /// <summary>Rotates the rectangle so that it points from one point to the other.</summary>
    public static void LookAt(RectNode rectangle, Vector2 from, Vector2 to) =>
        rectangle.Rotation = -float.RadiansToDegrees(MathF.Atan2(to.X - from.X, to.Y - from.Y));
}
