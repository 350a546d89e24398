namespace Tirro.Shell;

/// <summary>Hides the objects below its view while that is shown. Objects that several views cover return with the last
/// of them.</summary>
public class ViewOcclusion : LifecycleBehaviour
{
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
        var covers = Stage.GetState<State>();
        foreach (var below in OccludedViews)
        {
            var count = covers.GetValueOrDefault(below) + (shown ? 1 : -1);
            if (count > 0)
                covers[below] = count;
            else
                covers.Remove(below);
            below.Active = count < 1;
        }
    }

    /// <summary>The number of views that cover each object.</summary>
    private sealed class State : Dictionary<SceneObject, int>;
}
