namespace Tirro.Shell;

/// <summary>Seen only on an upright screen. Hears of turns also while its object is inactive.</summary>
public sealed class DisableOnLandscape : LifecycleBehaviour
{
    /// <summary>A tablet is high enough all the same.</summary>
    public bool ExceptOnTablet { get; init; }

    protected override void StartStep()
    {
        if (LayoutManager.Instance is not { } layout)
            return;
        SubscribeUntilDestroy(layout.Orientation, Show);
        // A window may become low and stay wide.
        if (ExceptOnTablet)
            SubscribeUntilDestroy(layout.OnLayoutTypeChanged, _ => Show(layout.Orientation.Value));

        void Show(Orientations orientation) => Object.Active =
            orientation == Orientations.Portrait || ExceptOnTablet && layout.IsTablet;
    }
}

/// <summary>Seen only on a wide screen.</summary>
public sealed class DisableOnPortrait : LifecycleBehaviour
{
    protected override void StartStep() => SubscribeUntilDestroy(
        LayoutManager.Instance?.Orientation, orientation => Object.Active = orientation != Orientations.Portrait);
}
