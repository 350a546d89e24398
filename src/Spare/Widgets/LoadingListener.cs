namespace Tirro.Shell;

/// <summary>Tells the scene when a loader begins, and when none is left.</summary>
public sealed class LoadingListener : Behaviour
{
    private const float Silence = 3;

    private readonly List<string> _activeLoaders = [];
    private bool _isDisabled;

    public SceneEvent OnActivate { get; } = new();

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

    /// <summary>For a few seconds nothing new counts.</summary>
    public void Disable()
    {
        _isDisabled = true;
        StartRoutine(Enable());
    }

    private IEnumerator<Wait> Enable()
    {
        yield return Wait.Seconds(Silence);
        _isDisabled = false;
    }
}
