namespace Tirro.Practice;

/// <summary>Takes the controls off a video when nobody wants them, and brings them back with a tap, the Tab key or as
/// the mouse moves.</summary>
public sealed class TirroVideoControlFader : Behaviour
{
    private bool _isLandscape;
    private bool _isFadeAllowed = true;
    private bool _fadeTriggered;
    private bool _showing;
    private double _fadeTime;
    private Vector2? _lastPointer;

    public required SimpleAnimator SimpleAnimator { get; init; }

    /// <summary>Of the controls, which take no taps while they are away. Their keys bring them back.</summary>
    public required Group CanvasGroup { get; init; }

    /// <summary>In seconds.</summary>
    public float FadeDelay { get; init; } = 3;

    /// <summary>Comes and goes along with them.</summary>
    public SimpleAnimator? OtherAnimator { get; set; }

    private static double Now => Stage.Running.Clock.Time;

    public void SetFadeAllowed(bool isAllowed)
    {
        _isFadeAllowed = isAllowed;
        if (!isAllowed)
            ShowImmediate();
    }

    public void ShowImmediate()
    {
        SimpleAnimator.AppearImmediate();
        OtherAnimator?.AppearImmediate();
        _fadeTriggered = false;
        SetShown(true);
    }

    public void Show()
    {
        if (!_fadeTriggered)
            return;
        _fadeTriggered = false;
        SimpleAnimator.Appear(() => SetShown(true));
        OtherAnimator?.Appear();
    }

    public void Fade()
    {
        _fadeTriggered = true;
        SimpleAnimator.Disappear(() => SetShown(false));
        OtherAnimator?.Disappear();
    }

    /// <summary>They go by themselves only on a screen that lies.</summary>
    public void SetMode(bool isPortrait)
    {
        if (isPortrait)
            OnPortraitMode();
        else
            OnLandscapeMode();
        Wait();
    }

    public void OnPortraitMode()
    {
        if (_isLandscape)
            ShowImmediate();
        _isLandscape = false;
    }

    public void OnLandscapeMode() => _isLandscape = _showing = true;

    public void OnBackgroundClicked()
    {
        if (_isLandscape)
            OnBackgroundClickedChordLib();
    }

    public void OnBackgroundClickedChordLib()
    {
        if (!_isFadeAllowed)
            return;
        if (_showing)
            Fade();
        else
            Show();
        Wait();
    }

    public void VideoButtonClicked()
    {
        Wait();
        Show();
    }

    protected override void UpdateStep()
    {
        var mouse = Stage.Running.Pointers.MousePosition;
        if (_isLandscape && (mouse != _lastPointer || Stage.Running.Keys.IsPressed(Key.Tab)))
            VideoButtonClicked();
        else if (_isLandscape && !_fadeTriggered && _isFadeAllowed && Now >= _fadeTime)
            Fade();
        _lastPointer = mouse;
    }

    private void Wait() => _fadeTime = Now + FadeDelay;

    private void SetShown(bool isShown)
    {
        CanvasGroup.IsHitTestVisible = _showing = isShown;
        // One that is away would keep the keys from those that play and pause.
        if (!isShown && Stage.Running.Keys.Focused is Component focused && focused.Object.IsBelow(CanvasGroup.Object))
            Stage.Running.Keys.Focus(null);
    }
}
