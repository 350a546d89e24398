namespace Orvo.UI.Visual;

/// <summary>Takes other objects along as it is enabled and disabled.</summary>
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

/// <summary>A desktop counts as the first platform.</summary>
public sealed class UIVisibilityPlatformModifier : Component
{
    public bool ShowOnAndroid { get; set; } = true;

    /// <summary>Templates are written for all platforms. Here it says nothing.</summary>
    public bool ShowOnIOS { get; set; } = true;

    protected override void WakeStep() => Object.Active = ShowOnAndroid;
}
