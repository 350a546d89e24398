namespace Orvo.UI;

/// <summary>A stack of views, of which the last is shown. A view belongs to the stack when it has appeared.</summary>
public sealed class StackNavigationController : NavigationController
{
    private readonly List<View> _children = [];

    /// <summary>The first view of the stack.</summary>
    public View? InitialView { get; init; }

    public IReadOnlyList<View> Children => _children;

    public override View? CurrentView => _children.LastOrDefault();

    public void PushView(View view, bool animated)
    {
        CompleteRunning();
        if (view != CurrentView)
        {
            Transition(CurrentView, view, animated, ended =>
            {
                if (ended)
                    _children.Add(view);
            });
        }
    }

    public void PushViewAnimated(View view) => PushView(view, true);

    public void PushViewImmediate(View view) => PushView(view, false);

    public void PopView(bool animated)
    {
        var countBefore = _children.Count;
        CompleteRunning();
        Contract.Precondition(_children.Count > 0, "The stack has no view to remove.");
        // A double click on "back" mustn't remove the last view.
        if (countBefore > 1 && _children.Count == 1)
            return;
        var top = _children[^1];
        Transition(top, _children.Count > 1 ? _children[^2] : null, animated, ended =>
        {
            if (ended)
                _children.Remove(top);
        });
    }

    public void PopViewAnimated() => PopView(true);

    public void PopViewImmediate() => PopView(false);

    /// <summary>Replaces the last view.</summary>
    public void SwapView(View view, bool animated)
    {
        CompleteRunning();
        var top = CurrentView;
        if (view != top)
        {
            Transition(top, view, animated, ended =>
            {
                if (!ended)
                    return;
                if (top is not null)
                    _children.Remove(top);
                _children.Add(view);
            });
        }
    }

    public void SwapViewAnimated(View view) => SwapView(view, true);

    public void SwapViewImmediate(View view) => SwapView(view, false);

    public void PopToRoot()
    {
        CompleteRunning();
        for (var remaining = _children.Count; remaining > 1; remaining--)
            PopView(false);
    }

    /// <summary>Adds a view to the stack without showing it.</summary>
    public void AddChild(View view) => _children.Add(view);

    public void RemoveChild(View view) => _children.Remove(view);

    public void RemoveChild(int atIndex) => _children.RemoveAt(atIndex);

    public bool IsRootView(View view) => view == (_children.FirstOrDefault() ?? InitialView) || view == InitialView;

    protected override void StartStep()
    {
        if (InitialView is not null)
            PushView(InitialView, false);
    }
}
