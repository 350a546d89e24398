namespace Orvo.Core;

/// <summary>A behaviour with a state that is entered at the start and whenever it is enabled again, and left when it is
/// disabled.</summary>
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
