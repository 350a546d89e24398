namespace Tirro.Shell;

/// <summary>Darkens everything but the element that is explained, wherever it is on the screen.</summary>
public sealed class Spotlight : Behaviour
{
    /// <summary>The width of the shade around the element, which is larger than any screen.</summary>
    private const float ShadeSize = 3000;

    /// <summary>The space between the element and the shade.</summary>
    private const float Margin = 8;
    private const float Radius = 20;

    public required RectNode Target { get; init; }

    internal static SceneObject Build(RectNode target) => new("Dimmer")
    {
        new RectNode { Anchor = Vector2.Zero, Pivot = Vector2.Zero }, new Group(), new Spotlight { Target = target },
        // The border is the shade, and its middle is transparent.
        new RoundedImage
        {
            Colour = Colour.Clear, Border = ShadeSize, BorderColour = Theme.Colour("surface-veil"),
            Radius = ShadeSize + Radius,
        },
    };

    /// <summary>The element's lower left and upper right corner, in the coordinates of this parent.</summary>
    internal static (Vector2 Min, Vector2 Max) GetBounds(RectNode target, SceneObject parent)
    {
        var min = new Vector2(float.MaxValue);
        var max = new Vector2(float.MinValue);
        foreach (var corner in target.WorldCorners())
        {
            if (parent.Rect.ToLocal(corner) is { } point)
            {
                min = Vector2.Min(min, point);
                max = Vector2.Max(max, point);
            }
        }

        return (min - parent.Rect.Min, max - parent.Rect.Min);
    }

    protected override void EnableStep() => UpdatePosition();

    protected override void LateStep() => UpdatePosition();

    private void UpdatePosition()
    {
        if (Object.Parent is not { } parent || !Target.Exists)
            return;
        var (min, max) = GetBounds(Target, parent);
        Rect.Position = min - new Vector2(ShadeSize + Margin);
        Rect.SizeDelta = max - min + new Vector2(2 * (ShadeSize + Margin));
    }
}
