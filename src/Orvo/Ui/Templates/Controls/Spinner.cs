namespace Orvo.UI.Visual;

/// <summary>Rotates its object while it is enabled.</summary>
public sealed class Spin : Behaviour
{
    /// <summary>The duration of a turn in seconds, so a larger value is slower. Its sign is the direction.</summary>
    public float SpinSpeed { get; set; } = 1;

    protected override void EnableStep() => StartRotation(Rect, SpinSpeed).OwnedBy(this);

    protected override void DisableStep() => Stage.Running.Tweens.Kill(this);

    internal static Tween StartRotation(RectNode rect, float secondsPerTurn)
    {
        rect.RotatesAboutMiddle = true;
        return rect.TweenRotation(rect.Rotation + 360 * Math.Sign(secondsPerTurn), Math.Abs(secondsPerTurn))
            .Ease(Ease.Linear).Repeat(-1, LoopKind.Continue);
    }
}

/// <summary>A loading indicator that can appear after a delay, so that it isn't seen if loading is quick.</summary>
public sealed class Spinner : BasicUIComponent
{
    /// <summary>Counts the calls that show or hide the spinner. A delayed call is dropped if another one has
    /// followed.</summary>
    private int _requestCount;
    private bool _isTurning;

    /// <summary>The duration of a turn in seconds, so a larger value is slower.</summary>
    public float SpinSpeed { get; set; } = 1.5f;

    public SimpleAnimator? Animator { get; set; }

    public SceneObject? Veil { get; set; }

    public bool ShowOnStart { get; set; }

    public bool IsShown => Object.Active;

    /// <summary>Shows the spinner after a delay in seconds, unless <paramref name="shouldShow"/> then returns false.
    /// Calls <paramref name="appear"/> when it is shown.</summary>
    public void Show(float delay = 0, Func<bool>? shouldShow = null, Action? appear = null)
    {
        var request = ++_requestCount;
        if (delay > 0)
        {
            Stage.Running.Delays.Call(delay, () =>
            {
                if (request == _requestCount && Exists)
                    ShowNow(shouldShow, appear);
            });
        }
        else
        {
            ShowNow(shouldShow, appear);
        }
    }

    public void ShowImmediate() => Show();

    public void Hide()
    {
        _requestCount++;
        if (Animator is null)
            Deactivate();
        else
            Animator.Disappear(Deactivate);
    }

    public void HideImmediate()
    {
        _requestCount++;
        Animator?.DisappearImmediate();
        Deactivate();
    }

    protected override void StartStep()
    {
        // The spinner was shown before its start step.
        if (_isTurning)
            return;
        Object.Active = false;
        Veil?.Active = false;
        if (ShowOnStart)
            ShowImmediate();
    }

    protected override void DestroyStep()
    {
        Stage.Current?.Tweens.Kill(this);
        base.DestroyStep();
    }

    private void ShowNow(Func<bool>? shouldShow, Action? appear)
    {
        if (shouldShow?.Invoke() == false)
            return;
        _isTurning = true;
        Object.Active = true;
        Veil?.Active = true;
        Stage.Running.Tweens.Kill(this);
        Spin.StartRotation(Rect, -SpinSpeed).OwnedBy(this);
        Animator?.Appear();
        appear?.Invoke();
    }

    private void Deactivate()
    {
        _isTurning = false;
        Stage.Running.Tweens.Kill(this);
        Object.Active = false;
    }
}
