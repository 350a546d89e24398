namespace Spare;

/// <summary>Changes the position of its object when the screen is rotated.</summary>
public sealed class ChangeRectOnOrientationChange : LifecycleBehaviour
{
    /// <summary>The position in portrait.</summary>
    public Vector2 PortraitTransform { get; init; }

    /// <summary>The position in landscape.</summary>
    public Vector2 LandscapeTransform { get; init; }

    protected override void EnableStep()
    {
        base.EnableStep();
        Rect.LocalPosition = LayoutManager.IsPortrait ? PortraitTransform : LandscapeTransform;
        if (LayoutManager.Instance is { } manager)
            SubscribeUntilDisable(manager.OnLayoutTypeChanged, UpdatePosition);
    }

    private void UpdatePosition(LayoutType type) => Rect.LocalPosition =
        LayoutManager.IsLayoutCompatible(type, LayoutType.PhoneLandscapeAny)
        || LayoutManager.IsLayoutCompatible(type, LayoutType.TabletLandscapeAny)
            ? LandscapeTransform
            : PortraitTransform;
}
