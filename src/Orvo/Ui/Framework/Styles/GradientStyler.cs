namespace Orvo.UI;

/// <summary>Fills the object's <see cref="RoundedImage"/> with the theme gradient that the style key names.</summary>
public sealed class GradientStyler : Styler<Gradient>
{
    public static Gradient GetColor(string key) => Theme.Gradient(key);

    protected override Gradient Find(string key) => GetColor(key);

    protected override void Apply(Gradient value) => Object.Get<RoundedImage>()?.Gradient = value;
}
