using System.Text.RegularExpressions;
using Orvo.UI.Visual;

namespace Tirro.Shell;

using Orvo.Core;

/// <summary>Shows its object while the address fits a pattern, on the screens that it is meant for.</summary>
public sealed class UrlPatternVisibilityModifier : LifecycleBehaviour
{
    private static readonly TimeSpan RegexTimeout = TimeSpan.FromMilliseconds(100);

    private LayoutElement? _element;
    private Regex? _pattern;
    private bool _visible = true;

    public string ShowWhenUrlMatchesRegex { get; set; } = "";

    public bool InvertRegex { get; set; }

    /// <summary>Plays as the object comes and goes.</summary>
    public SimpleAnimator? Animator { get; set; }

    public LayoutType EnabledOn { get; set; } = LayoutType.Any;

    /// <summary>Otherwise the object gives its room to others as soon as it begins to go.</summary>
    public bool IgnoreLayout { get; set; }

    public Regex Pattern => _pattern ??= new(ShowWhenUrlMatchesRegex, RegexOptions.None, RegexTimeout);

    /// <summary>At first what the object begins with. On a screen that it isn't meant for it stays false.</summary>
    public bool Visible
    {
        get => _visible;
        set
        {
            if (_element is null)
            {
                _visible = value;
                return;
            }

            var isCompatible = LayoutManager.IsCurrentLayoutCompatibleTo(EnabledOn);
            if (value == _visible && value == isCompatible)
                return;
            _visible = value && isCompatible;
            Show();
        }
    }

    public void SetUrl(string url) => Visible = Pattern.IsMatch(url) != InvertRegex;

    public void CheckForLayout(Orientations orientation) => SetUrl(RouterSingleton.CurrentUrl);

    protected override void WakeStep()
    {
        Object.Active = _visible;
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
            _element?.Ignored = !_visible;
        if (_visible || Animator is null)
            Object.Active = _visible;
        if (_visible)
            Animator?.Appear();
        else
            Animator?.Disappear(() => Object.Active = _visible);
    }
}
