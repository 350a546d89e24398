namespace Tirro.Shell;

/// <summary>An object that stands in one place of an upright screen and in another of a wide one.</summary>
public sealed record DynamicLayoutObject(SceneObject Moved, SceneObject ParentPortrait, SceneObject ParentLandscape)
{
    public bool SwitchParentOnOrientation { get; init; } = true;

    /// <summary>Whether the two arrangements below are meant for its parents. Turning the screen leaves these as they
    /// are.</summary>
    public bool SwitchParentLayoutGroupOnOrientation { get; init; }

    public LayoutGroupConfig? PortraitConfig { get; init; }

    public LayoutGroupConfig? LandscapeConfig { get; init; }
}

/// <summary>Rearranges a screen when it is turned.</summary>
public sealed class OrientationHelper : LifecycleBehaviour
{
    public IReadOnlyList<DynamicLayoutObject> DynamicObjects { get; init; } = [];

    public IReadOnlyList<SceneObject> LandscapeObjects { get; init; } = [];

    public IReadOnlyList<SceneObject> PortraitObjects { get; init; } = [];

    public SceneEvent OnPortraitLayout { get; init; } = new();

    public SceneEvent OnLandscapeLayout { get; init; } = new();

    public SceneEvent OnBothLayouts { get; init; } = new();

    /// <summary>What is not upright is wide.</summary>
    public void ToggleLayout(Orientations orientation)
    {
        var isPortrait = orientation == Orientations.Portrait;
        SetActive(isPortrait ? LandscapeObjects : PortraitObjects, false);
        SetActive(isPortrait ? PortraitObjects : LandscapeObjects, true);
        foreach (var thing in DynamicObjects)
        {
            if (!thing.SwitchParentOnOrientation || !thing.Moved.Exists)
                continue;
            var (to, from) = isPortrait
                ? (thing.ParentPortrait, thing.ParentLandscape)
                : (thing.ParentLandscape, thing.ParentPortrait);
            to.Active = true;
            thing.Moved.SetParent(to, keepPlace: true);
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
