/*
 * Keeps one view as current and replaces it through the inherited transition, whose callback
 * records the new view only if it ended without being cancelled.
 */
namespace Orvo.UI;

/// <summary>Switches between views that replace each other, such as tabs.</summary>
public sealed class SwitchNavigationController : NavigationController
{
    private View? _currentView;

    public View? InitialView { get; init; }

    public override View? CurrentView => _currentView;

    public void SwitchView(View view, bool animated, ContinuousTransitionDriver? dragDriver = null)
    {
        Log.Message($"Switch to view {view.Object.Name}");
        // Has to precede the comparison, since ending a transition updates the current view:
        // midway from A to B, a switch back to A would otherwise be ignored.
        CompleteRunning();
        if (view != _currentView)
        {
            Transition(_currentView, view, animated, ended =>
            {
                if (ended)
                    _currentView = view;
            }, dragDriver);
        }
    }

    public void SwitchViewAnimated(View view) => SwitchView(view, true);

    public void SwitchViewImmediate(View view) => SwitchView(view, false);

    protected override void StartStep()
    {
        if (InitialView is not null)
            SwitchView(InitialView, false);
    }
}
