namespace Tirro.VideoLessons;

/// <summary>Hides the controls of a video while it plays, and shows them again by a tap, the Tab key or a move of the
/// mouse, or when it pauses.</summary>
public sealed class TirroVideoControlFader : Behaviour
{
    private bool _isLandscape;
    private bool _isFadeAllowed = true;

    /// <summary>Whether the controls are hidden, or fading out.</summary>
    private bool _isFadedOut;

    /// <summary>Whether the controls can be used. It changes once they have faded in or out.</summary>
    private bool _isShown;

    /// <summary>The time at which the controls hide, unless they are used before.</summary>
    private double _hideTime;
    private Vector2? _lastPointer;
    private bool _wasPlaying;

    public required MediaPlayer Player { get; init; }

    public required SimpleAnimator SimpleAnimator { get; init; }

    /// <summary>The group of the controls, which ignores taps while it is hidden.</summary>
    public required Group CanvasGroup { get; init; }

    /// <summary>The seconds after which the controls hide.</summary>
    public float FadeDelay { get; init; } = 3;

    /// <summary>Appears and disappears with the controls.</summary>
    public SimpleAnimator? OtherAnimator { get; set; }

    private static double Now => Stage.Running.Clock.Time;

    /// <summary>Sets whether the controls may hide. If not, they are shown.</summary>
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
        _isFadedOut = false;
        UpdateInteraction(true);
    }

    public void Show()
    {
        if (!_isFadedOut)
            return;
        _isFadedOut = false;
        SimpleAnimator.Appear(() => UpdateInteraction(true));
        OtherAnimator?.Appear();
    }

    public void Fade()
    {
        _isFadedOut = true;
        SimpleAnimator.Disappear(() => UpdateInteraction(false));
        OtherAnimator?.Disappear();
    }

    /// <summary>Sets the orientation. The controls only hide by themselves in landscape, while the video
    /// plays.</summary>
    public void SetMode(bool isPortrait)
    {
        if (isPortrait)
            OnPortraitMode();
        else
            OnLandscapeMode();
        PostponeFade();
    }

    public void OnPortraitMode()
    {
        if (_isLandscape)
            ShowImmediate();
        _isLandscape = false;
    }

    public void OnLandscapeMode() => _isLandscape = _isShown = true;

    /// <summary>Shows or hides the controls after a tap on a lesson. In portrait they always stay.</summary>
    public void OnBackgroundClicked()
    {
        if (_isLandscape)
            OnBackgroundClickedChordLib();
    }

    /// <summary>Shows or hides the controls after a tap on the video, in any orientation.</summary>
    public void OnBackgroundClickedChordLib()
    {
        if (!_isFadeAllowed)
            return;
        if (_isShown)
            Fade();
        else
            Show();
        PostponeFade();
    }

    /// <summary>Shows the controls, and restarts the time after which they hide.</summary>
    public void VideoButtonClicked()
    {
        PostponeFade();
        Show();
    }

    protected override void UpdateStep()
    {
        var mouse = Stage.Running.Pointers.MousePosition;
        var isPlaying = Player.IsPlaying;
        var hasPaused = _wasPlaying && !isPlaying;
        if (_isLandscape && (hasPaused || mouse != _lastPointer || Stage.Running.Keys.IsPressed(Key.Tab)))
            VideoButtonClicked();
        else if (_isLandscape && isPlaying && !_isFadedOut && _isFadeAllowed && Now >= _hideTime)
            Fade();
        _lastPointer = mouse;
        _wasPlaying = isPlaying;
    }

    private void PostponeFade() => _hideTime = Now + FadeDelay;

    private void UpdateInteraction(bool isShown)
    {
        CanvasGroup.IsHitTestVisible = _isShown = isShown;
        // Removes the focus from a hidden control, which would catch the keys to play and pause.
        if (!isShown && Stage.Running.Keys.Focused is Component focused && focused.Object.IsBelow(CanvasGroup.Object))
            Stage.Running.Keys.Focus(null);
    }
}
