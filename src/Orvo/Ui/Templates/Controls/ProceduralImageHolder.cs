namespace Orvo.UI.Visual;

/// Lets others colour a rounded image without knowing where it is.
public sealed class ProceduralImageHolder : Component
{
    /// Without one, the first on the object or below it.
    public RoundedImage? Background { get; set; }

    public void SetColor(Colour colour) => (Background ??= Object.GetBelow<RoundedImage>())?.Colour = colour;
}
