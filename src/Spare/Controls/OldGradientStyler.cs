namespace Orvo.UI.Visual;

/// <summary>Knows the shape whose gradient others set.</summary>
public sealed class OldGradientStyler : Component
{
    /// <summary>Without one, the shape on its own object.</summary>
    public RoundedImage? Gradient { get; set; }

    public string GradientId { get; set; } = "";

    protected override void WakeStep() => Gradient ??= Object.Get<RoundedImage>();
}
