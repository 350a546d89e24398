namespace Orvo.UI.Visual;

/// Takes other objects along as it is enabled and disabled.
public sealed class UIVisibilityCascadeControl : Component
{
    public List<SceneObject> ControlledObjects { get; set; } = [];

    public List<SceneObject> InverseControlledObjects { get; set; } = [];

    public void Show(bool state)
    {
        foreach (var controlled in ControlledObjects)
            controlled.Active = state;
        foreach (var controlled in InverseControlledObjects)
            controlled.Active = !state;
    }

    protected override void EnableStep() => Show(true);

    protected override void DisableStep() => Show(false);
}

/// A desktop counts as the first platform.
public sealed class UIVisibilityPlatformModifier : Component
{
    public bool ShowOnAndroid { get; set; } = true;

    /// Templates are written for all platforms. Here it says nothing.
    public bool ShowOnIOS { get; set; } = true;

    protected override void WakeStep() => Object.Active = ShowOnAndroid;
}
