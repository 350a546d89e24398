namespace Orvo.UI;

/// <summary>Sets an icon by its name.</summary>
public sealed class IconStyler : Styler<IconShape>
{
    protected override IconShape Find(string key) => Theme.Icon(key);

    protected override void Apply(IconShape value) => Object.Get<Icon>()?.Shape = value;
}

/// <summary>Sets the shadow of a shape by a token.</summary>
public sealed class ElevationStyler : Styler<Elevation>
{
    protected override Elevation Find(string key) => Theme.Elevation(key);

    protected override void Apply(Elevation value) => Object.Get<RoundedImage>()?.Shadow = value;
}
