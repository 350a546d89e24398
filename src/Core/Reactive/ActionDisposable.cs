namespace Orvo.Core;

/// Runs an action when it is disposed, once.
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
