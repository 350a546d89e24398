/*
 * Looks up a theme colour by the style key and sets it on the Graphic, with its alpha scaled by
 * Opacity. A new key or opacity reaches the graphic through Refresh, which waits until the
 * component is awake.
 */
namespace Orvo.UI;

/// <summary>Gives the object's graphic the theme colour that the style key names.</summary>
public sealed class ColorStyler : Styler<Colour>
{
    private float _opacity = 1;

    public float Opacity
    {
        get => _opacity;
        set
        {
            _opacity = Math.Clamp(value, 0, 1);
            Refresh();
        }
    }

    public static Colour GetColor(string styleKey) => Theme.Colour(styleKey);

    public static Colour GetColor(string styleKey, Colour fallbackColorIfMissing)
    {
        try
        {
            return GetColor(styleKey);
        }
        catch (KeyNotFoundException error)
        {
            // Only a missing token gets the fallback; a reference loop in the theme still throws.
            Log.Error($"Token not found: {styleKey}, ex: {error}");
            return fallbackColorIfMissing;
        }
    }

    protected override Colour Find(string key) => GetColor(key);

    protected override void Apply(Colour value) => Object.Get<Graphic>()?.Colour = value.WithAlpha(value.A * _opacity);
}
