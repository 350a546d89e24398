/*
 * Counts, in one static dictionary that all instances share, how many shown views cover each
 * object. The view's events and its destruction lead to Set, which moves the counts by one and
 * switches the objects.
 */
using Orvo.UI;

namespace Tirro.Shell;

/// Hides what lies below its view for as long as that is shown. What several cover comes back with the last of them.
public class ViewOcclusion : LifecycleBehaviour
{
    private static readonly Dictionary<SceneObject, int> ViewOcclusionCounter = [];

    /// <summary>
    /// Lets only a real change reach the counts, since both disappear events and destruction
    /// restore.
    /// </summary>
    private bool _shown;

    public IReadOnlyList<SceneObject> OccludedViews { get; init; } = [];

    public void HideOccludedViews() => Set(true);

    public void RestoreOccludedViews() => Set(false);

    protected override void WakeStep()
    {
        base.WakeStep();
        if (Object.Get<View>() is not { } view)
            return;
        SubscribeUntilDestroy(view.OnDidAppear, HideOccludedViews);
        SubscribeUntilDestroy(view.OnWillDisappear, RestoreOccludedViews);
        SubscribeUntilDestroy(view.OnDidDisappear, RestoreOccludedViews);
        InvokeOnDestroy(RestoreOccludedViews);
    }

    private void Set(bool shown)
    {
        if (shown == _shown)
            return;
        _shown = shown;
        foreach (var below in OccludedViews)
        {
            // With two covering views the count goes 1, 2, 1, 0, and the object returns only at 0.
            var count = ViewOcclusionCounter.GetValueOrDefault(below) + (shown ? 1 : -1);
            if (count > 0)
                ViewOcclusionCounter[below] = count;
            else
                ViewOcclusionCounter.Remove(below);
            below.Active = count < 1;
        }
    }
}
