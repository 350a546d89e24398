namespace Orvo.UI.Visual;

/// <summary>Combines the toggles below its object into one choice, of which only one can be on.</summary>
public sealed class MultiToggle : BasicBehaviour
{
    private readonly List<Toggle> _subscribed = [];
    private int _selectedIndex;

    public EngineEventWithInt OnSelected { get; init; } = [];

    /// <summary>The active toggles, in their order in the tree.</summary>
    public IReadOnlyList<Toggle> Toggles => Object.GetAllBelow<Toggle>();

    public int SelectedIndex
    {
        get => _selectedIndex;
        set
        {
            if (_selectedIndex == value)
                return;
            _selectedIndex = value;
            if (ActiveAndEnabled)
                ShowSelection();
            OnSelected.Raise(value);
        }
    }

    protected override void StartStep()
    {
        var group = Object.GetOrAdd<ToggleGroup>();
        foreach (var toggle in Toggles)
            toggle.Group = group;
    }

    protected override void EnableStep()
    {
        ShowSelection();
        foreach (var toggle in Toggles)
        {
            toggle.Changed.AddListener(OnToggleChanged);
            _subscribed.Add(toggle);
        }
    }

    protected override void DisableStep()
    {
        foreach (var toggle in _subscribed)
            toggle.Changed.RemoveListener(OnToggleChanged);
        _subscribed.Clear();
    }

    private void OnToggleChanged(bool isOn)
    {
        if (!isOn)
            return;
        var toggles = Toggles;
        for (var i = 0; i < toggles.Count; i++)
        {
            if (i != _selectedIndex && toggles[i].IsOn)
            {
                SelectedIndex = i;
                return;
            }
        }
    }

    /// <summary>Updates the toggles. Until all are set, the group allows that none is on.</summary>
    private void ShowSelection()
    {
        var group = Object.Get<ToggleGroup>();
        group?.AllowsNone = true;
        var toggles = Toggles;
        for (var i = 0; i < toggles.Count; i++)
            toggles[i].SetWithoutEvent(i == _selectedIndex);
        group?.AllowsNone = false;
    }
}
