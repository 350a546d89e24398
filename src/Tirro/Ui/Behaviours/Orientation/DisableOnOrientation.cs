namespace Tirro.Shell;

/// <summary>Seen only on an upright screen. Hears of turns also while its object is inactive.</summary>
public sealed class DisableOnLandscape : LifecycleBehaviour
{
    /// <summary>A tablet lies always, and is high enough all the same.</summary>
    public bool ExceptOnTablet { get; init; }

    protected override void StartStep() => SubscribeUntilDestroy(
        LayoutManager.Instance?.Orientation,
        orientation => Object.Active = orientation == Orientations.Portrait ||
            ExceptOnTablet && LayoutManager.Instance is { IsTablet: true });
}

/// <summary>Seen only on a wide screen.</summary>
public sealed class DisableOnPortrait : LifecycleBehaviour
{
    protected override void StartStep() => SubscribeUntilDestroy(
        LayoutManager.Instance?.Orientation, orientation => Object.Active = orientation != Orientations.Portrait);
}
