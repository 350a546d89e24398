namespace Tirro.UI;

/// <summary>Turns toggles into tabs, of which exactly one is selected.</summary>
public sealed class TunerSettingsTabGroup : BasicBehaviour
{
    public required IReadOnlyList<Toggle> ToggleButtons { get; init; }

    public SceneEvent<int> OnValueChanged { get; } = new();

    public int ActiveIndex { get; private set; }

    public void UserDidPressToggle(int index)
    {
        OnValueChanged.Raise(index);
        ActiveIndex = index;
        StartRoutine(UpdateLater());

        // Waits, since the pressed toggle may still switch itself off.
        IEnumerator<Wait> UpdateLater()
        {
            yield return Wait.NextFrame;
            UpdateToggles();
        }
    }

    public void UpdateToggles() => UpdateToggles(ActiveIndex);

    /// <summary>Switches one toggle on and all others off, without raising <see cref="OnValueChanged"/>.</summary>
    public void UpdateToggles(int selectedIndex)
    {
        for (var i = 0; i < ToggleButtons.Count; i++)
            ToggleButtons[i].SetWithoutEvent(i == selectedIndex);
    }

    protected override void WakeStep()
    {
        foreach (var (index, toggle) in ToggleButtons.Index())
            toggle.Changed.AddListener(_ => UserDidPressToggle(index));
    }
}
