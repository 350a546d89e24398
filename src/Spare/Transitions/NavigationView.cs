/*
 * Lets the bar's buttons act on this view between its OnDidAppear and OnDidDisappear, and hides
 * the extra objects once it has appeared, until it starts to disappear.
 */
using Orvo.UI.Visual;

namespace Orvo.UI;

/// <summary>A <see cref="FacadeView{TContent, TLinked}"/> with a title bar.</summary>
public class NavigationView<TContent, TLinked> : FacadeView<TContent, TLinked>, NavigationBarTrait
    where TContent : Component
    where TLinked : LinkedBehaviour
{
    public NavigationBar? NavigationBar { get; init; }

    /// <summary>Objects that are only visible while the view appears or disappears.</summary>
    public IReadOnlyList<SceneObject> HideObjectsOnAppear { get; init; } = [];

    public void OnRightNavigationButton() => NavigationConfiguration?.PerformRightButtonAction();

    protected override void WakeStep()
    {
        base.WakeStep();
        SubscribeUntilDestroy(OnDidAppear, ConnectBar);
        SubscribeUntilDestroy(OnWillDisappear, () => ShowObjects(true));
        SubscribeUntilDestroy(OnDidDisappear, DisconnectBar);
        // Covers a view that is destroyed while shown, whose handlers would otherwise stay on the
        // bar.
        InvokeOnDestroy(DisconnectBar);
    }

    private void ConnectBar()
    {
        // Removing first keeps a repeated OnDidAppear from registering the handlers twice.
        DisconnectBar();
        NavigationBar?.LeftButtonTapped.AddListener(Dismiss);
        NavigationBar?.RightButtonTapped.AddListener(OnRightNavigationButton);
        ShowObjects(false);
    }

    private void DisconnectBar()
    {
        // Delegates of the same method and target are equal, so these calls remove what ConnectBar
        // added. New lambdas wouldn't match.
        NavigationBar?.LeftButtonTapped.RemoveListener(Dismiss);
        NavigationBar?.RightButtonTapped.RemoveListener(OnRightNavigationButton);
    }

    private void ShowObjects(bool shown)
    {
        foreach (var target in HideObjectsOnAppear)
            target.Active = shown;
    }
}
