namespace Spare;

/// <summary>An object with different parents in portrait and landscape.</summary>
public sealed record DynamicLayoutObject(SceneObject Moved, SceneObject ParentPortrait, SceneObject ParentLandscape)
{
    public bool SwitchParentOnOrientation { get; init; } = true;

    /// <summary>Whether its parents get <see cref="PortraitConfig"/> and <see cref="LandscapeConfig"/>. None of the
    /// three has an effect.</summary>
    public bool SwitchParentLayoutGroupOnOrientation { get; init; }

    public LayoutGroupConfig? PortraitConfig { get; init; }

    public LayoutGroupConfig? LandscapeConfig { get; init; }
}

/// <summary>Changes the layout of a page when the screen is rotated.</summary>
public sealed class OrientationHelper : LifecycleBehaviour
{
    public IReadOnlyList<DynamicLayoutObject> DynamicObjects { get; init; } = [];

    public IReadOnlyList<SceneObject> LandscapeObjects { get; init; } = [];

    public IReadOnlyList<SceneObject> PortraitObjects { get; init; } = [];

    public SceneEvent OnPortraitLayout { get; init; } = new();

    public SceneEvent OnLandscapeLayout { get; init; } = new();

    public SceneEvent OnBothLayouts { get; init; } = new();

    /// <summary>Switches the layout. Everything but portrait counts as landscape.</summary>
    public void ToggleLayout(Orientations orientation)
    {
        var isPortrait = orientation == Orientations.Portrait;
        SetActive(isPortrait ? LandscapeObjects : PortraitObjects, false);
        SetActive(isPortrait ? PortraitObjects : LandscapeObjects, true);
        foreach (var item in DynamicObjects)
        {
            if (!item.SwitchParentOnOrientation || !item.Moved.Exists)
                continue;
            var (to, from) = isPortrait
                ? (item.ParentPortrait, item.ParentLandscape)
                : (item.ParentLandscape, item.ParentPortrait);
            to.Active = true;
            item.Moved.SetParent(to, keepWorldTransform: true);
            from.Active = false;
        }

        (isPortrait ? OnPortraitLayout : OnLandscapeLayout).Raise();
        OnBothLayouts.Raise();
    }

    protected override void StartStep() => SubscribeUntilDestroy(LayoutManager.Instance?.Orientation, ToggleLayout);

    private static void SetActive(IReadOnlyList<SceneObject> objects, bool active)
    {
        foreach (var target in objects)
            target.Active = active;
    }
}
