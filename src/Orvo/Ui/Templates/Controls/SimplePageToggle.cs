namespace Orvo.UI.Visual;

/// <summary>Highlights the current section of a page.</summary>
public sealed class SimplePageToggle : BasicUIComponent
{
    /// <summary>The objects that highlight the sections, in their order. Only the current one is active.</summary>
    public IReadOnlyList<SceneObject> Highlight { get; init; } = [];

    /// <summary>The events of the sections, in their order.</summary>
    public IReadOnlyList<SceneEvent<int>> OnClickSection { get; init; } = [];

    public void SelectButton(int index)
    {
        for (var i = 0; i < Highlight.Count; i++)
            Highlight[i].Active = i == index;
        OnClickSection[index].Raise(index);
    }
}
