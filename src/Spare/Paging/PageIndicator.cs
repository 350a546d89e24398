/*
 * Mirrors an IPageable as a row of dots. WakeStep subscribes to both of its events: OnChanged
 * makes Rebuild replace the dots, and OnPageChanged makes SelectDot store the new index. Both end
 * in UpdateDots, which compares each dot's position with that index.
 */
namespace Orvo.UI.Visual;

/// <summary>Shows a dot for each page, with the current one highlighted. Hidden for a single page.</summary>
public sealed class PageIndicator : BasicUIComponent
{
    private readonly List<PageIndicatorDot> _dotList = [];
    private int _currentPageIndex = -1;

    public required IPageable PageSource { get; init; }

    public required Template<PageIndicatorDot> Dot { get; init; }

    public float Spacing { get; init; }

    protected override void WakeStep()
    {
        base.WakeStep();
        Object.GetOrAdd<HorizontalGroup>().Spacing = Spacing;
        SubscribeUntilDestroy(() => PageSource.OnChanged += Rebuild, () => PageSource.OnChanged -= Rebuild);
        SubscribeUntilDestroy(() => PageSource.OnPageChanged += SelectDot, () => PageSource.OnPageChanged -= SelectDot);
        // Has to precede Rebuild, which highlights the dot at this index; at -1 no dot would
        // match.
        _currentPageIndex = PageSource.CurrentPageIndex;
        Rebuild();
    }

    private void Rebuild()
    {
        foreach (var dot in _dotList)
            dot.Object.Destroy();
        _dotList.Clear();
        for (var i = 0; i < PageSource.TotalPages; i++)
        {
            var dot = Dot.Make(Object);
            dot.Object.Name = $"Dot{i}";
            _dotList.Add(dot);
        }

        UpdateDots(animate: false);
    }

    private void SelectDot(int page)
    {
        if (_currentPageIndex == page)
            return;
        _currentPageIndex = page;
        UpdateDots(animate: true);
    }

    private void UpdateDots(bool animate)
    {
        for (var i = 0; i < _dotList.Count; i++)
        {
            // With three dots and index 1, they get false, true, false; SetActive ignores those
            // whose state stays the same.
            _dotList[i].SetActive(i == _currentPageIndex, animate);
            _dotList[i].Object.Active = _dotList.Count > 1;
        }
    }
}
