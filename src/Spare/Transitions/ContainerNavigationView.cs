using Orvo.UI.Visual;

namespace Orvo.UI;

/// <summary>A stack of views with a common title bar. Its left button goes back or, from the first view, closes the
/// container.</summary>
public sealed class ContainerNavigationView : ContainerView
{
    public required NavigationBar NavigationBar { get; init; }

    public EdgeSwipeHandler? EdgeSwipeHandler { get; init; }

    /// <summary>Raised when the current view asks to be closed.</summary>
    public SceneEvent OnDismissContained { get; init; } = new();

    /// <summary>Raised when the whole container asks to be closed.</summary>
    public SceneEvent OnDismissContainer { get; init; } = new();

    public StackNavigationController? StackNavigation => Navigation as StackNavigationController;

    public bool IsAtRoot => StackNavigation is not { CurrentView: { } view } stack || stack.IsRootView(view);

    /// <summary>Updates the title bar. Bound to the start of each navigation.</summary>
    public void UpdateNavigationBar(View? target)
    {
        if (target?.NavigationConfiguration is { } configuration)
            NavigationBar.DisplayViewConfig(configuration, true);
    }

    public void OnLeftNavigationButtonTap() => (IsAtRoot ? OnDismissContainer : OnDismissContained).Raise();

    public void OnRightNavigationButtonTap() =>
        StackNavigation?.CurrentView?.NavigationConfiguration?.PerformRightButtonAction();

    protected override void StartStep()
    {
        base.StartStep();
        Contract.Precondition(StackNavigation is not null, $"{Object.Name} needs a stack of views.");
        SubscribeUntilDestroy(NavigationBar.LeftButtonTapped, OnLeftNavigationButtonTap);
        SubscribeUntilDestroy(NavigationBar.RightButtonTapped, OnRightNavigationButtonTap);
        if (EdgeSwipeHandler is null)
            return;
        SubscribeUntilDestroy(EdgeSwipeHandler.OnLeftEdgeSwipe, _ => OnLeftNavigationButtonTap());
        SubscribeUntilDestroy(EdgeSwipeHandler.OnRightEdgeSwipe, _ => OnRightNavigationButtonTap());
    }
}
