namespace Orvo.UI;

/// <summary>Sets the gradient of a graphic by a token.</summary>
public sealed class GradientStyler : Styler<Gradient>
{
    public static Gradient GetColor(string key) => Theme.Gradient(key);

    protected override Gradient Find(string key) => GetColor(key);

    protected override void Apply(Gradient value) => Object.Get<RoundedImage>()?.Gradient = value;
}
