using Orvo.UI.Visual;

namespace Tirro.Shell;

/// <summary>The buttons of the navigation bar. The one that belongs to the current URL is highlighted.</summary>
public sealed class SimpleButtonGroup : BasicUIComponent
{
    public IReadOnlyList<NavBarItem> Buttons { get; init; } = [];

    /// <summary>The events of the buttons, by their index.</summary>
    public IReadOnlyList<SceneEvent<int>> OnClickSection { get; init; } = [];

    public void OnRoute(string url) => SetButtonVisibility(url);

    /// <summary>Highlights the button for this URL. All stay visible.</summary>
    public void SetButtonVisibility(string url)
    {
        foreach (var button in Buttons)
        {
            var isHere = button.BaseRoute.Any(route => url.Contains(route, StringComparison.Ordinal));
            button.SetHighlight(isHere);
            if (isHere)
                Object.Get<FocusRow>()?.Current = button.Object.Get<Button>();
        }
    }

    public void DisableAllButtons()
    {
        foreach (var button in Buttons)
            button.SetHighlight(false);
    }

    /// <summary>Raises the event of a button.</summary>
    public void SelectButton(int index) => OnClickSection[index].Raise(index);

    /// <summary>Highlights a button without raising its event.</summary>
    public void SelectButtonInternal(int index)
    {
        if (index >= Buttons.Count)
            return;
        for (var i = 0; i < Buttons.Count; i++)
            Buttons[i].SetHighlight(i == index);
    }
}
