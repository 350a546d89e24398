namespace Engine;

/// <summary>The shadow of something that lies above the page: one or more soft layers.</summary>
public sealed class Elevation(params Elevation.Layer[] layers)
{
    /// <summary>The offset, blur and growth of a layer. Y points down.</summary>
    public readonly record struct Layer(float X, float Y, float Blur, float Spread, Colour Colour)
    {
        /// <summary>The distance at which the layer ends. A blurred edge can be seen a little beyond the blur's
        /// radius.</summary>
        internal float Reach => Blur * 1.25f + Spread;
    }

    public IReadOnlyList<Layer> Layers => layers;

    /// <summary>How far the shadow reaches beyond the shape.</summary>
    public Padding Reach { get; } = new(
        MaxOver(layers, l => l.Reach - l.X), MaxOver(layers, l => l.Reach - l.Y),
        MaxOver(layers, l => l.Reach + l.X), MaxOver(layers, l => l.Reach + l.Y));

    /// <summary>The distance on the side where the shadow extends furthest.</summary>
    internal float MaxReach { get; } = MaxOver(layers, static l => l.Reach + Math.Max(Math.Abs(l.X), Math.Abs(l.Y)));

    private static float MaxOver(Layer[] layers, Func<Layer, float> reach) =>
        layers.Length == 0 ? 0 : Math.Max(0, layers.Max(reach));
}
