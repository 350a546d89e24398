namespace Engine;

/// The shadow of something that lies above the page: one or more soft layers.
public sealed class Elevation(params Elevation.Layer[] layers)
{
    /// How far a layer is moved, blurred and grown. Y counts downwards.
    public readonly record struct Layer(float X, float Y, float Blur, float Spread, Colour Colour);

    public IReadOnlyList<Layer> Layers => layers;

    /// How far the shadow reaches beyond the shape.
    public Padding Reach { get; } = new(
        Most(layers, l => l.Blur + l.Spread - l.X), Most(layers, l => l.Blur + l.Spread - l.Y),
        Most(layers, l => l.Blur + l.Spread + l.X), Most(layers, l => l.Blur + l.Spread + l.Y));

    private static float Most(Layer[] layers, Func<Layer, float> reach) =>
        layers.Length == 0 ? 0 : Math.Max(0, layers.Max(reach));
}
