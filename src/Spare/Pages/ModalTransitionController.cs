namespace Spare;

/// <summary>Pages that open in front of other content, such as dialogs. The controller's own object animates the
/// background behind them.</summary>
public sealed class ModalTransitionController : MultiPageController
{
    /// <summary>The router's history before the first page was opened.</summary>
    private IReadOnlyList<string> _closeButtonBookmark = [];
    private bool _shown;

    /// <summary>The objects that are hidden while a page covers them.</summary>
    public IReadOnlyList<SceneObject> OccludedViews { get; init; } = [];

    public void Hide() => SelectPageAnimated(-1);

    /// <summary>Goes back to the URL before the first page was opened.</summary>
    public void Close()
    {
        if (_closeButtonBookmark.Count > 0)
            RouterSingleton.Bookmark = _closeButtonBookmark;
        else
            Hide();
    }

    public void SetOcclusion(bool occluded)
    {
        foreach (var view in OccludedViews)
            view.Active = !occluded;
    }

    public override Promise AnimateTransition(int oldIndex, int newIndex, bool animated)
    {
        var shown = newIndex >= 0;
        if (_shown == shown)
            return Promise.Resolved();
        _shown = shown;
        var background = Object.Get<SimpleAnimator>()
            ?? throw new InvalidOperationException($"{Object.Name} has no animation for its background.");
        Promise done = new();
        if (!shown)
        {
            SetOcclusion(false);
            (Pages[oldIndex].Get<SimpleAnimator>() ?? background).Disappear(() =>
            {
                background.DisappearImmediate();
                done.TryResolve();
            });
            return done;
        }

        // The newest URL is that of the page itself.
        _closeButtonBookmark = [.. RouterSingleton.Bookmark.Skip(1)];
        var page = Pages[newIndex].Get<SimpleAnimator>();
        if (page is not null)
            background.AppearImmediate();
        (page ?? background).Appear(() =>
        {
            SetOcclusion(true);
            done.TryResolve();
        });
        return done;
    }
}
