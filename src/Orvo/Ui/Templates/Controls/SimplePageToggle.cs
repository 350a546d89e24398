namespace Orvo.UI.Visual;

/// Marks which section of a page is open.
public sealed class SimplePageToggle : BasicUIComponent
{
    public IReadOnlyList<SceneObject> Highlight { get; init; } = [];

    /// One for each section.
    public IReadOnlyList<SceneEvent<int>> OnClickSection { get; init; } = [];

    public void SelectButton(int index)
    {
        for (var i = 0; i < Highlight.Count; i++)
            Highlight[i].Active = i == index;
        OnClickSection[index].Raise(index);
    }
}
