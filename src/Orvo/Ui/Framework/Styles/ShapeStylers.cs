namespace Orvo.UI;

/// <summary>Gives the object's <see cref="Icon"/> the theme's shape that the style key names.</summary>
public sealed class IconStyler : Styler<IconShape>
{
    protected override IconShape Find(string key) => Theme.Icon(key);

    protected override void Apply(IconShape value) => Object.Get<Icon>()?.Shape = value;
}

/// <summary>Gives the object's <see cref="RoundedImage"/> the theme's shadow that the style key names.</summary>
public sealed class ElevationStyler : Styler<Elevation>
{
    protected override Elevation Find(string key) => Theme.Elevation(key);

    protected override void Apply(Elevation value) => Object.Get<RoundedImage>()?.Shadow = value;
}
