namespace Orvo.UI.Visual;

/// <summary>Lets other components colour a rounded image without knowing where it is.</summary>
public sealed class ProceduralImageHolder : Component
{
    /// <summary>The image, by default the first one on the object or below it.</summary>
    public RoundedImage? Background { get; set; }

    public void SetColor(Colour colour) => (Background ??= Object.GetBelow<RoundedImage>())?.Colour = colour;
}
