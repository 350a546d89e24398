namespace Orvo.UI;

/// <summary>The properties of an object that can change as it appears and disappears.</summary>
public enum PropertyType
{
    LocalX,
    LocalY,
    ScaleX,
    ScaleY,
    ScaleBoth,
    Opacity,
    Color,
    AnchorX,
    AnchorY,
    OffsetMinX,
    OffsetMinY,
    OffsetMaxX,
    OffsetMaxY,
}

/// <summary>How a property changes from its hidden value when the object appears, and back when it disappears. <see
/// cref="Offset"/> is the hidden value. Times are in seconds.</summary>
public sealed record AssetAnimationProperty(PropertyType AnimatedProperty = PropertyType.LocalX, float Offset = 0)
{
    /// <summary>For templates, which set the members by name.</summary>
    public AssetAnimationProperty() : this(PropertyType.LocalX) { }

    /// <summary>The layouts in which the animation is used.</summary>
    public LayoutType LayoutType { get; init; }

    /// <summary>The hidden value if the animated property is the colour.</summary>
    public Colour ChangedColor { get; init; }

    public float AppearDuration { get; init; } = 1;

    public float AppearDelay { get; init; }

    public Ease AppearEase { get; init; } = Ease.OutCubic;

    public Curve? CustomAppearAnimationCurve { get; init; }

    public float DisappearDuration { get; init; } = 1;

    public float DisappearDelay { get; init; }

    public Ease DisappearEase { get; init; } = Ease.InCubic;

    public Curve? CustomDisappearAnimationCurve { get; init; }
}

/// <summary>Says how a scene object, the asset, is animated as it appears and disappears.</summary>
public sealed class AssetAnimationConfiguration : Component
{
    public SceneObject? Asset { get; set; }

    public List<AssetAnimationProperty> Props { get; set; } = [];

    protected override void WakeStep()
    {
        if (Asset is null)
            Log.Error("[AssetAnimationConfiguration] Missing asset game object from: " + Object.Path);
    }
}
