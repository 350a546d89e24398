namespace Engine;

/// The shadow of something that lies above the page: one or more soft layers.
public sealed class Elevation(params Elevation.Layer[] layers)
{
    /// How far a layer is moved, blurred and grown. Y counts downwards.
    public readonly record struct Layer(float X, float Y, float Blur, float Spread, Colour Colour)
    {
        /// Where the last trace of it ends.
        internal float Reach => Blur * 1.25f + Spread;
    }

    public IReadOnlyList<Layer> Layers => layers;

    /// How far the shadow reaches beyond the shape.
    public Padding Reach { get; } = new(
        Most(layers, l => l.Reach - l.X), Most(layers, l => l.Reach - l.Y),
        Most(layers, l => l.Reach + l.X), Most(layers, l => l.Reach + l.Y));

    /// To the side where it reaches farthest.
    internal float Farthest { get; } = Most(layers, static l => l.Reach + Math.Max(Math.Abs(l.X), Math.Abs(l.Y)));

    private static float Most(Layer[] layers, Func<Layer, float> reach) =>
        layers.Length == 0 ? 0 : Math.Max(0, layers.Max(reach));
}
