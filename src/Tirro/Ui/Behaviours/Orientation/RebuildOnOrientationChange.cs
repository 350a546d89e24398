namespace Tirro.Shell;

/// <summary>Fills its object anew when the window gets the other shape while it is shown.</summary>
internal sealed class RebuildOnOrientationChange(Action fill) : LifecycleBehaviour
{
    private bool _isWide = LayoutManager.IsLandscape;

    protected override void StartStep() => SubscribeUntilDestroy(LayoutManager.Instance?.Orientation, orientation =>
    {
        var isWide = orientation == Orientations.Landscape;
        if (_isWide == isWide)
            return;
        _isWide = isWide;
        fill();
    });
}
