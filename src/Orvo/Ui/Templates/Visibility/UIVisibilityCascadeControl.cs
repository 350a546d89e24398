namespace Orvo.UI.Visual;

/// <summary>Activates and deactivates other objects together with its own.</summary>
public sealed class UIVisibilityCascadeControl : Component
{
    public List<SceneObject> ControlledObjects { get; set; } = [];

    /// <summary>The objects that are active while this one is not.</summary>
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

/// <summary>Shows its object only on some platforms. A desktop follows <see cref="ShowOnAndroid"/>.</summary>
public sealed class UIVisibilityPlatformModifier : Component
{
    public bool ShowOnAndroid { get; set; } = true;

    /// <summary>Has no effect here. Templates are written for all platforms.</summary>
    public bool ShowOnIOS { get; set; } = true;

    protected override void WakeStep() => Object.Active = ShowOnAndroid;
}
