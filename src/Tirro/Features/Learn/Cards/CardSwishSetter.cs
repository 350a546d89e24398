using Tirro.UI;

namespace Tirro.Learn;

/// <summary>Shows rings on a card's picture that spread from one of its corners.</summary>
public sealed class CardSwishSetter : Component
{
    private const float RingAlpha = 0.3f;

    /// <summary>The corners from which the rings can spread, as shares of the size from the top left. The first one is
    /// the default.</summary>
    private static readonly Vector2[] SwishSprites = [new(1, 1), new(1, 0), new(0, 1), new(0, 0)];

    private readonly float _size;

    private CardSwishSetter(float size) => _size = size;

    public static SceneObject Build(float size, Colour colour)
    {
        CardSwishSetter swish = new(size);
        SceneObject rings = new("Swish") { RectNode.Fill(), swish };
        swish.Setup(0, colour);
        return rings;
    }

    /// <summary>Sets the corner by its index. An unknown index changes nothing.</summary>
    public void Setup(int index, Colour colour)
    {
        if (index < 0 || index >= SwishSprites.Length)
            return;
        var centre = SwishSprites[index] * _size;
        Object.ReplaceChildren(Parts.Arcs(centre.X, centre.Y, _size / 2, 1));
        foreach (var ring in Object.Children)
            ring.Get<Ring>()?.Colour = colour.WithAlpha(RingAlpha);
    }

    public void Randomize(Colour colour) => Setup(Stage.Running.Random.NextInt(0, SwishSprites.Length), colour);
}
