namespace Spare;

/// <summary>Raises an event whenever a loader begins, and another when none is left.</summary>
public sealed class LoadingListener : Behaviour
{
    private const float DisableSeconds = 3;

    private readonly List<string> _activeLoaders = [];
    private bool _isDisabled;

    public SceneEvent OnActivate { get; } = new();

    /// <summary>Raised when no loader is left.</summary>
    public SceneEvent OnDisable { get; } = new();

    public void AddLoader(string id)
    {
        if (_isDisabled)
            return;
        _activeLoaders.Add(id);
        OnActivate.Raise();
    }

    public void RemoveLoader(string id)
    {
        _activeLoaders.Remove(id);
        if (_activeLoaders.Count == 0)
            OnDisable.Raise();
    }

    /// <summary>Ignores new loaders for a few seconds.</summary>
    public void Disable()
    {
        _isDisabled = true;
        StartRoutine(EnableLater());
    }

    private IEnumerator<Wait> EnableLater()
    {
        yield return Wait.Seconds(DisableSeconds);
        _isDisabled = false;
    }
}
