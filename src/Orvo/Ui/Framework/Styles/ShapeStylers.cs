namespace Orvo.UI;

/// Shows an icon of the house.
public sealed class IconStyler : Styler<IconShape>
{
    protected override IconShape Find(string key) => Looks.Icon(key);

    protected override void Apply(IconShape value) => Object.Get<Icon>()?.Shape = value;
}

/// Lifts a shape above its ground.
public sealed class ElevationStyler : Styler<Elevation>
{
    protected override Elevation Find(string key) => Looks.Elevation(key);

    protected override void Apply(Elevation value) => Object.Get<RoundedImage>()?.Shadow = value;
}
