namespace Orvo.UI.Visual;

/// <summary>Refers to the shape whose gradient other components set.</summary>
public sealed class OldGradientStyler : Component
{
    /// <summary>The shape, by default the one on the same object.</summary>
    public RoundedImage? Gradient { get; set; }

    /// <summary>The gradient's token, which has no effect.</summary>
    public string GradientId { get; set; } = "";

    protected override void WakeStep() => Gradient ??= Object.Get<RoundedImage>();
}
