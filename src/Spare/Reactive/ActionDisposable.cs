namespace Orvo.Core;

/// <summary>Runs an action when it is disposed, once.</summary>
public sealed class ActionDisposable(Action? action) : IDisposable
{
    private Action? _action = action;

    public void Dispose()
    {
        var action = _action;
        _action = null;
        action?.Invoke();
    }
}
