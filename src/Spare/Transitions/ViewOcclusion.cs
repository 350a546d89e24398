namespace Spare;

/// <summary>Hides the <see cref="OccludedViews"/> while the view on the same object is shown. An object that several
/// views cover returns when none of them is shown any more.</summary>
public class ViewOcclusion : LifecycleBehaviour
{
    private bool _isOccluding;

    public IReadOnlyList<SceneObject> OccludedViews { get; init; } = [];

    public void HideOccludedViews() => SetOcclusion(true);

    public void RestoreOccludedViews() => SetOcclusion(false);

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

    private void SetOcclusion(bool isOccluding)
    {
        if (isOccluding == _isOccluding)
            return;
        _isOccluding = isOccluding;
        var coverCounts = Stage.GetState<State>();
        foreach (var covered in OccludedViews)
        {
            var count = coverCounts.GetValueOrDefault(covered) + (isOccluding ? 1 : -1);
            if (count > 0)
                coverCounts[covered] = count;
            else
                coverCounts.Remove(covered);
            covered.Active = count < 1;
        }
    }

    /// <summary>The number of views that cover each object.</summary>
    private sealed class State : Dictionary<SceneObject, int>;
}
