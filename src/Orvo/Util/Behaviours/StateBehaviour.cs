namespace Orvo.Core;

/// <summary>Has an active state: entered at start, left and entered again as the behaviour is disabled and
/// enabled.</summary>
public abstract class StateBehaviour : BasicBehaviour
{
    private bool _isStarted;

    protected bool Active { get; private set; }

    protected virtual void OnEnter() { }

    protected virtual void OnExit() { }

    protected override void StartStep()
    {
        _isStarted = true;
        Enter();
    }

    protected override void EnableStep()
    {
        if (_isStarted && !Active)
            Enter();
    }

    protected override void DisableStep()
    {
        if (!_isStarted || !Active || IsQuitting)
            return;
        Active = false;
        OnExit();
    }

    private void Enter()
    {
        Active = true;
        OnEnter();
    }
}
