namespace Orvo.UI.Visual;

/// Knows the shape whose gradient others set.
public sealed class OldGradientStyler : Component
{
    /// Without one, the shape on its own object.
    public RoundedImage? Gradient { get; set; }

    public string GradientId { get; set; } = "";

    protected override void WakeStep() => Gradient ??= Object.Get<RoundedImage>();
}
