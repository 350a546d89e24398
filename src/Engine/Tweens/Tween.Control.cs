namespace Engine;

// Plays, pauses and ends the tween.
public abstract partial class Tween
{
    public void Play() => Play(backwards: false);

    public void PlayBackwards() => Play(backwards: true);

    public void Pause() => IsPlaying = false;

    /// <summary>Goes back to the start and pauses. The delay runs again unless <paramref name="withDelay"/> is
    /// false.</summary>
    public void Rewind(bool withDelay = true)
    {
        if (IsOver)
            return;
        GoTo(0);
        if (withDelay)
            _position = -StartDelay;
        _rewound?.Invoke();
    }

    /// <summary>Jumps to this position in seconds and pauses. Callbacks between the two positions don't run.</summary>
    public void GoTo(float position)
    {
        if (IsOver)
            return;
        IsPlaying = false;
        IsComplete = false;
        ApplyPosition(Math.Clamp(position, 0, Duration), forced: true, withCallbacks: false);
    }

    /// <summary>Jumps to the end and runs the callbacks. An endless tween is killed instead.</summary>
    public void Complete()
    {
        if (IsOver || IsComplete)
            return;
        if (float.IsInfinity(Duration))
        {
            Kill();
            return;
        }

        ApplyPosition(Duration, forced: false, withCallbacks: true);
        if (!IsOver)
            Finish();
    }

    /// <summary>Ends the tween where it is.</summary>
    public void Kill()
    {
        if (IsOver)
            return;
        IsPlaying = false;
        IsOver = true;
        if (!IsComplete)
            _killed?.Invoke();
    }

    private void Play(bool backwards)
    {
        if (IsOver)
            return;
        _isFirstStep |= !IsPlaying;
        _isBackwards = backwards;
        IsComplete = false;
        IsPlaying = true;
        Stage.Running.Tweens.Add(this);
    }
}
