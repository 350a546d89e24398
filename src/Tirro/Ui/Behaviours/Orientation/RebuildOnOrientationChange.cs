/*
 * Keeps the last known shape, wide or not, and runs the given action only when a new orientation
 * differs from it, so repeated values rebuild nothing.
 */
namespace Tirro.UI;

/// <summary>Rebuilds its object's content when the orientation changes.</summary>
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
