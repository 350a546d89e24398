namespace Orvo.UI;

/// <summary>The content of the navigation bar for a view.</summary>
public sealed class NavigationUIConfiguration : BasicBehaviour
{
    public string? Title { get; set; }

    public Func<SceneObject>? LeftIcon { get; set; }

    public Func<SceneObject>? RightIcon { get; set; }

    public bool HideNavigationBarOnAppear { get; init; }

    public SceneEvent OnRightButtonAction { get; } = new();

    public void PerformRightButtonAction() => OnRightButtonAction.Raise();
}
