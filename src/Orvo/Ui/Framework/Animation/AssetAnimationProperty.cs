namespace Orvo.UI;

/// <summary>What of an object moves as it appears and disappears.</summary>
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

/// <summary>How one quantity comes from its hidden end, and goes back there. Times are in seconds.</summary>
public sealed record AssetAnimationProperty(PropertyType AnimatedProperty = PropertyType.LocalX, float Offset = 0)
{
    /// <summary>For templates, which name each member.</summary>
    public AssetAnimationProperty() : this(PropertyType.LocalX) { }

    public LayoutType LayoutType { get; init; }

    /// <summary>At the hidden end, for colours.</summary>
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

/// <summary>Says how an object is animated.</summary>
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
