namespace Orvo.UI;

/// <summary>Fits something on its object to the kind of screen, each time that this changes. Also on inactive
/// objects.</summary>
public abstract class BasicUIComponentModifier : LifecycleBehaviour
{
    public abstract void Refresh();

    protected override void WakeStep()
    {
        base.WakeStep();
        LayoutManager.Ready.Then(Initialize);
    }

    protected static T? Best<T>(IReadOnlyList<T> configs, Func<T, LayoutType> type) where T : class =>
        LayoutManager.Instance?.GetBestCompatibleLayoutConfig(configs, type);

    /// <summary>For settings that every kind of screen needs.</summary>
    protected T Required<T>(IReadOnlyList<T> configs, Func<T, LayoutType> type) where T : class =>
        Best(configs, type)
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
