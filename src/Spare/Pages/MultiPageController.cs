namespace Spare;

/// <summary>Shows at most one of several pages. A selection waits until the one before is complete. The controller only
/// hides the old page; the new one is activated by <see cref="SubviewStatusDelegate"/>, by its own components or by its
/// animation.</summary>
public abstract class MultiPageController : Behaviour, IPageTransitionController
{
    private Promise? _pendingSelect;

    public IReadOnlyList<SceneObject> Pages { get; init; } = [];

    /// <summary>The index of the current page, or -1. If set before the controller is first shown, this is the initial
    /// page.</summary>
    public int SelectedPageIndex { get; set; } = -1;

    public ViewStatusDelegate? SubviewStatusDelegate { get; init; }

    public EngineEventWithInt OnDidSelectPageIndex { get; } = new();

    public abstract Promise AnimateTransition(int oldIndex, int newIndex, bool animated);

    public Task SelectPageAsync(SceneObject page, bool animated) => SelectPageAsync(IndexOf(p => p == page), animated);

    public Task SelectPageAsync(string pageName, bool animated) =>
        SelectPageAsync(IndexOf(page => page.Name == pageName), animated);

    public async Task SelectPageAsync(int index, bool animated)
    {
        // Another caller may have waited for the same selection and continued first.
        while (_pendingSelect is { } pending)
            await pending;
        Promise selected = new();
        _pendingSelect = selected;
        try
        {
            if (index != SelectedPageIndex)
                await ChangePage(index, animated);
        }
        finally
        {
            _pendingSelect = null;
            selected.Resolve();
        }
    }

    // SelectPage is another name for SelectPageImmediate.
    public void SelectPage(string pageName) => SelectPageImmediate(pageName);

    public void SelectPage(SceneObject page) => SelectPageImmediate(page);

    public void SelectPageAnimated(string pageName) => SelectPageAsync(pageName, true).LogErrors();

    public void SelectPageAnimated(SceneObject page) => SelectPageAsync(page, true).LogErrors();

    public void SelectPageAnimated(int index) => SelectPageAsync(index, true).LogErrors();

    public void SelectPageImmediate(string pageName) => SelectPageAsync(pageName, false).LogErrors();

    public void SelectPageImmediate(SceneObject page) => SelectPageAsync(page, false).LogErrors();

    public void SelectPageImmediate(int index) => SelectPageAsync(index, false).LogErrors();

    /// <summary>Shows the initial page, or the one before the controller was hidden.</summary>
    protected override void EnableStep()
    {
        foreach (var page in Pages)
            page.Active = false;
        var index = SelectedPageIndex;
        SelectedPageIndex = -1;
        SelectPageImmediate(index);
    }

    private async Task ChangePage(int index, bool animated)
    {
        var oldIndex = SelectedPageIndex;
        var next = PageAt(index);
        var old = PageAt(SelectedPageIndex);
        IViewLifecycle[] nextComponents = [.. next?.GetAll<IViewLifecycle>() ?? []];
        IViewLifecycle[] oldComponents = [.. old?.GetAll<IViewLifecycle>() ?? []];
        if (next is not null)
            SubviewStatusDelegate?.WillAppear(next);
        if (old is not null)
            SubviewStatusDelegate?.WillDisappear(old);
        var ready = Promise.All([.. nextComponents.Select(static component => component.WillAppear())]);
        await Promise.All([.. oldComponents.Select(static component => component.WillDisappear())]);
        await ready;
        await AnimateTransition(oldIndex, index, animated);
        if (old is not null)
        {
            old.Active = false;
            SubviewStatusDelegate?.DidDisappear(old);
        }

        if (next is not null)
            SubviewStatusDelegate?.DidAppear(next);
        SelectedPageIndex = index;
        OnDidSelectPageIndex.Raise(index);
        foreach (var component in nextComponents)
            component.DidAppear();
        foreach (var component in oldComponents)
            component.DidDisappear();
    }

    private SceneObject? PageAt(int index) => index < 0 ? null : Pages[index];

    private int IndexOf(Func<SceneObject, bool> isWanted) => Pages.Index().First(page => isWanted(page.Item)).Index;
}
