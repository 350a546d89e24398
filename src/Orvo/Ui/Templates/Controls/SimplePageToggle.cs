namespace Orvo.UI.Visual;

/// <summary>Marks which section of a page is open.</summary>
public sealed class SimplePageToggle : BasicUIComponent
{
    public IReadOnlyList<SceneObject> Highlight { get; init; } = [];

    /// <summary>One for each section.</summary>
    public IReadOnlyList<SceneEvent<int>> OnClickSection { get; init; } = [];

    public void SelectButton(int index)
    {
        for (var i = 0; i < Highlight.Count; i++)
            Highlight[i].Active = i == index;
        OnClickSection[index].Raise(index);
    }
}
