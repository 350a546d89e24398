namespace Orvo.UI;

/// <summary>Shows and hides panels independently of one another.</summary>
public sealed class PresentNavigationController : NavigationController
{
    private View? _currentView;

    public override View? CurrentView => _currentView;

    public void PresentView(View view, bool animated)
    {
        Log.Message($"Present view {view.Object.Name}");
        Transition(null, view, animated, ended => _currentView = ended ? view : _currentView);
    }

    public void PresentViewAnimated(View view) => PresentView(view, true);

    public void PresentViewImmediate(View view) => PresentView(view, false);

    public void DismissView(View view, bool animated)
    {
        Log.Message($"Dismiss view {view.Object.Name}");
        Transition(view, null, animated, ended => _currentView = ended ? null : _currentView);
    }

    public void DismissViewAnimated(View view) => DismissView(view, true);

    public void DismissViewImmediate(View view) => DismissView(view, false);
}
