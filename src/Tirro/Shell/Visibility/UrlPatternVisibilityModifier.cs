using System.Text.RegularExpressions;

namespace Tirro.Shell;

/// <summary>Shows its object while the URL matches a pattern, on some kinds of screens only.</summary>
public sealed class UrlPatternVisibilityModifier : LifecycleBehaviour
{
    private static readonly TimeSpan RegexTimeout = TimeSpan.FromMilliseconds(100);

    private LayoutElement? _element;
    private Regex? _pattern;
    private bool _isVisible = true;

    public string ShowWhenUrlMatchesRegex { get; set; } = "";

    public bool InvertRegex { get; set; }

    /// <summary>Animates the object as it is shown and hidden.</summary>
    public SimpleAnimator? Animator { get; set; }

    /// <summary>The kinds of screens on which the object can be shown.</summary>
    public LayoutType EnabledOn { get; set; } = LayoutType.Any;

    /// <summary>Whether a hidden object keeps its space in the layout until its animation has ended.</summary>
    public bool IgnoreLayout { get; set; }

    public Regex Pattern => _pattern ??= new(ShowWhenUrlMatchesRegex, RegexOptions.None, RegexTimeout);

    /// <summary>Whether the object is shown. Always false on other kinds of screens.</summary>
    public bool Visible
    {
        get => _isVisible;
        set
        {
            if (_element is null)
            {
                _isVisible = value;
                return;
            }

            var isCompatible = LayoutManager.IsCurrentLayoutCompatibleTo(EnabledOn);
            if (value == _isVisible && value == isCompatible)
                return;
            _isVisible = value && isCompatible;
            Show();
        }
    }

    public void SetUrl(string url) => Visible = Pattern.IsMatch(url) != InvertRegex;

    /// <summary>Checks again after the screen was turned, whichever way.</summary>
    public void CheckForLayout(Orientations orientation) => SetUrl(RouterSingleton.CurrentUrl);

    protected override void WakeStep()
    {
        Object.Active = _isVisible;
        if (Object.Get<LayoutElement>() is null)
            Object.Add(new LayoutElement());
        _element = Object.Get<LayoutElement>();
        RouterSingleton.ReadyPromise.Then(router =>
        {
            if (!Exists)
                return;
            SubscribeUntilDestroy(LayoutManager.Instance?.Orientation, CheckForLayout);
            SubscribeUntilDestroy(router.OnInternalUrlOpened, SetUrl);
        });
    }

    private void Show()
    {
        if (!IgnoreLayout)
            _element?.Ignored = !_isVisible;
        if (_isVisible || Animator is null)
            Object.Active = _isVisible;
        if (_isVisible)
            Animator?.Appear();
        else
            Animator?.Disappear(() => Object.Active = _isVisible);
    }
}
