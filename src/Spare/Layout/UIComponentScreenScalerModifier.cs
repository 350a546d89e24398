namespace Orvo.UI;

/// <summary>The screen size at which an object has its normal size, and whether its scale depends on the width (0) or
/// the height (1).</summary>
public sealed record UIComponentScreenScalerConfig(
    float ScalingResolutionX, float ScalingResolutionY, float MatchWidthOrHeight = 0);

/// <summary>Scales its object with the size of the screen.</summary>
public sealed class UIComponentScreenScalerModifier : BasicUIComponentModifier
{
    public required UIComponentScreenScalerConfig Config { get; init; }

    public override void Refresh()
    {
        var canvas = Object.GetAbove<Canvas>()
            ?? throw new InvalidOperationException($"{Object.Path} isn't on a canvas.");
        var natural = new Vector2(Config.ScalingResolutionX, Config.ScalingResolutionY);
        var size = Stage.Running.Surface.Size / canvas.Scale / natural;
        var match = Math.Clamp(Config.MatchWidthOrHeight, 0, 1);
        // Interpolates the logarithms, so that half and twice the size balance each other.
        Rect.Scale = new((float)Math.Pow(2, double.Lerp(Math.Log2(size.X), Math.Log2(size.Y), match)));
    }
}
