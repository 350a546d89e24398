namespace Tirro.UI;

/// <summary>Shows its object only in portrait. It follows the orientation even while the object is inactive.</summary>
public sealed class DisableOnLandscape : LifecycleBehaviour
{
    /// <summary>Whether to show the object on tablets in landscape as well.</summary>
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

/// <summary>Shows its object only in landscape.</summary>
public sealed class DisableOnPortrait : LifecycleBehaviour
{
    protected override void StartStep() => SubscribeUntilDestroy(
        LayoutManager.Instance?.Orientation, orientation => Object.Active = orientation != Orientations.Portrait);
}
