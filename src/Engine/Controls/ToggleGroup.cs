namespace Engine;

/// <summary>Toggles of which at most one is on.</summary>
public sealed class ToggleGroup : Component
{
    private readonly List<Toggle> _toggles = [];

    /// <summary>Whether the toggle that is on can be turned off, so that none is.</summary>
    public bool AllowsNone { get; set; }

    public Toggle? Selected => _toggles.Find(t => t.IsOn);

    internal void Join(Toggle toggle)
    {
        _toggles.Add(toggle);
        if (toggle.IsOn)
            TurnOffOthers(toggle, raise: false);
    }

    internal void Leave(Toggle toggle) => _toggles.Remove(toggle);

    /// <summary>Whether this toggle has to stay on, because no other toggle of the group is on.</summary>
    internal bool MustStayOn(Toggle toggle) => !AllowsNone && !_toggles.Exists(t => t != toggle && t.IsOn);

    internal void TurnOffOthers(Toggle toggle, bool raise)
    {
        foreach (var other in _toggles.ToArray())
        {
            if (other != toggle && other.IsOn)
            {
                if (raise)
                    other.IsOn = false;
                else
                    other.SetWithoutEvent(false);
            }
        }
    }
}
