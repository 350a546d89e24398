namespace Spare;

/// <summary>Arranges its children in a column in portrait and in a row in landscape, or the other way round.</summary>
public sealed class DynamicLayoutGroup : LinearGroup
{
    private bool _isVertical;

    public Orientations UseVerticalWhen { get; init; } = Orientations.Portrait;

    /// <summary>The padding as a column, or null to keep the current one.</summary>
    public Padding? PortraitPadding { get; init; }

    /// <summary>The padding as a row, or null to keep the current one.</summary>
    public Padding? LandscapePadding { get; init; }

    protected override int MainAxis => _isVertical ? 1 : 0;

    public bool UseVertical() =>
        UseVerticalWhen == Orientations.Portrait ? LayoutManager.IsPortrait : LayoutManager.IsLandscape;

    protected override void EnableStep()
    {
        base.EnableStep();
        LayoutManager.Instance?.Orientation.Subscribe(SetOrientation, ObservableSubscription.Hot);
    }

    protected override void DisableStep()
    {
        LayoutManager.Instance?.Orientation.Unsubscribe(SetOrientation);
        base.DisableStep();
    }

    /// <summary>Called when the screen is rotated. The layout manager already has the new orientation.</summary>
    private void SetOrientation(Orientations orientation)
    {
        if (_isVertical == UseVertical())
            return;
        Set(ref _isVertical, !_isVertical);
        UpdatePadding();
    }

    private void UpdatePadding()
    {
        if ((_isVertical ? PortraitPadding : LandscapePadding) is { } padding)
            Padding = padding;
    }
}
