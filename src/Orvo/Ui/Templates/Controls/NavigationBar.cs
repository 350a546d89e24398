namespace Orvo.UI.Visual;

/// <summary>The title bar of a container, which shows the title and the icons of the current page.</summary>
public sealed class NavigationBar : BasicUIComponent
{
    private SceneObject? _leftIcon;
    private SceneObject? _rightIcon;
    private bool _isForceHidden;
    private bool _isShown;

    public required SceneObject LeftButton { get; set; }

    public required SceneObject RightButton { get; set; }

    public required TextLabel Title { get; set; }

    public SimpleAnimator? Animator { get; set; }

    public SceneEvent LeftButtonTapped { get; init; } = new();

    public SceneEvent RightButtonTapped { get; init; } = new();

    public string TitleText
    {
        get => Title.Text;
        set => Title.Text = value;
    }

    public void OnLeftButtonTap() => LeftButtonTapped.Raise();

    public void OnRightButtonTap() => RightButtonTapped.Raise();

    public void DisplayViewConfig(NavigationUIConfiguration config, bool animated)
    {
        if (!config.HideNavigationBarOnAppear && animated)
        {
            Disappear(() =>
            {
                UpdateContent(config);
                Appear();
            });
            return;
        }

        if (config.HideNavigationBarOnAppear)
            HideImmediate();
        else
            RevealImmediate();
        UpdateContent(config);
    }

    /// <summary>Shows the page's title and icons. If the configuration is null, the title becomes empty and the icons
    /// stay.</summary>
    public void UpdateContent(NavigationUIConfiguration? config)
    {
        TitleText = config?.Title ?? "";
        if (config is null)
            return;
        ReplaceIcon(ref _leftIcon, LeftButton, config.LeftIcon);
        ReplaceIcon(ref _rightIcon, RightButton, config.RightIcon);
    }

    /// <summary>Hides the bar, and keeps it hidden until <see cref="Reveal"/>, even if <see cref="Appear"/> is
    /// called.</summary>
    public void Hide()
    {
        _isForceHidden = true;
        Disappear();
    }

    /// <summary>Shows the bar, also after <see cref="Hide"/>.</summary>
    public void Reveal()
    {
        _isForceHidden = false;
        Appear();
    }

    public void HideImmediate()
    {
        _isForceHidden = true;
        _isShown = false;
        Animator?.DisappearImmediate();
    }

    public void RevealImmediate()
    {
        _isForceHidden = false;
        _isShown = true;
        Animator?.AppearImmediate();
    }

    /// <summary>Shows the bar, unless <see cref="Hide"/> keeps it hidden.</summary>
    public void Appear(Action? onComplete = null) => SetShown(true, _isForceHidden || _isShown, onComplete);

    public void Disappear(Action? onComplete = null) => SetShown(false, !_isShown, onComplete);

    private void SetShown(bool shown, bool isDone, Action? onComplete)
    {
        if (!isDone)
            _isShown = shown;
        if (isDone || Animator is null)
            onComplete?.Invoke();
        else if (shown)
            Animator.Appear(onComplete);
        else
            Animator.Disappear(onComplete);
    }

    private static void ReplaceIcon(ref SceneObject? icon, SceneObject button, Func<SceneObject>? template)
    {
        icon?.Destroy();
        icon = template?.Invoke();
        if (icon is not null)
            button.Add(icon);
        button.Active = icon is not null;
    }
}
