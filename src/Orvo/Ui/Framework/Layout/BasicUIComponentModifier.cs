namespace Orvo.UI;

/// <summary>The base of components that adapt their object to the layout type whenever that changes, also while the
/// object is inactive.</summary>
public abstract class BasicUIComponentModifier : LifecycleBehaviour
{
    /// <summary>Applies the settings for the current layout type.</summary>
    public abstract void Refresh();

    protected override void WakeStep()
    {
        base.WakeStep();
        LayoutManager.Ready.Then(Initialize);
    }

    protected static T? FindBest<T>(IReadOnlyList<T> configs, Func<T, LayoutType> type) where T : class =>
        LayoutManager.Instance?.GetBestCompatibleLayoutConfig(configs, type);

    /// <summary>Returns the settings for the current layout type, and throws if there are none.</summary>
    protected T GetRequired<T>(IReadOnlyList<T> configs, Func<T, LayoutType> type) where T : class =>
        FindBest(configs, type)
            ?? throw new InvalidOperationException($"{Object.Path} has nothing set for this kind of screen.");

    private void Initialize()
    {
        if (!Exists)
            return;
        if (LayoutManager.Instance is not { } manager)
        {
            Log.Warning($"{GetType().Name}: No LayoutManager found on scene");
            return;
        }

        SubscribeUntilDestroy(manager.OnLayoutTypeChanged, _ => Refresh());
        Refresh();
    }
}
