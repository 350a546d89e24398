namespace Tirro.Shell;

/// Seen only on an upright screen. Hears of turns also while its object is inactive.
public sealed class DisableOnLandscape : LifecycleBehaviour
{
    /// A tablet lies always, and is high enough all the same.
    public bool ExceptOnTablet { get; init; }

    protected override void StartStep() => SubscribeUntilDestroy(
        LayoutManager.Instance?.Orientation,
        orientation => Object.Active = orientation == Orientations.Portrait ||
            ExceptOnTablet && LayoutManager.Instance is { IsTablet: true });
}

/// Seen only on a wide screen.
public sealed class DisableOnPortrait : LifecycleBehaviour
{
    protected override void StartStep() => SubscribeUntilDestroy(
        LayoutManager.Instance?.Orientation, orientation => Object.Active = orientation != Orientations.Portrait);
}
