using Orvo.Remoting.Analytics;

namespace Orvo.UI.Visual;

/// <summary>Reports each view to which the controller on the same object navigates.</summary>
public sealed class NavigationAnalytics : BasicBehaviour
{
    private NavigationController? _navigation;

    protected override void WakeStep()
    {
        _navigation = Object.Get<NavigationController>();
        _navigation?.OnEndTransition.AddListener(ReportView);
    }

    protected override void DestroyStep() => _navigation?.OnEndTransition.RemoveListener(ReportView);

    private static void ReportView(View? view)
    {
        if (view is not null)
            Analytics.View(view.Name);
    }
}
