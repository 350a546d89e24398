namespace Orvo.UI;

/// <summary>What the navigation bar shows while a view is there.</summary>
public sealed class NavigationUIConfiguration : BasicBehaviour
{
    public string? Title { get; set; }

    public Func<SceneObject>? LeftIcon { get; set; }

    public Func<SceneObject>? RightIcon { get; set; }

    public bool HideNavigationBarOnAppear { get; init; }

    public SceneEvent OnRightButtonAction { get; } = new();

    public void PerformRightButtonAction() => OnRightButtonAction.Raise();
}
