using Orvo.UI.Visual;

namespace Orvo.UI;

public enum ToastPosition
{
    Top,
    Center,
    Bottom,
}

/// <summary>A button on a toast, with its label.</summary>
public readonly record struct ToastAction(string Title, Action Clicked);

/// <summary>A short message that disappears after a while, or when it is pressed, since it may cover
/// something.</summary>
public sealed class Toast : Behaviour, IPointerClick
{
    private bool _isTapped;

    public required TextLabel ToastText { get; set; }

    public required Icon ToastIcon { get; set; }

    public Graphic? ToastBackground { get; set; }

    /// <summary>The rectangle whose height decides how far the toast slides in.</summary>
    public required RectNode ToastContainer { get; set; }

    public required SimpleAnimator Animator { get; set; }

    /// <summary>Fades the toast out when another one replaces it.</summary>
    public SimpleAnimator? FadeAnimator { get; set; }

    public required AssetAnimationConfiguration AnimationConfiguration { get; set; }

    /// <summary>The button at the right edge, which is hidden if the message has no action.</summary>
    public SimpleButton? ActionButton { get; set; }

    /// <param name="duration">How long the toast stays, in seconds.</param>
    public void Show(
        string message, IconShape? icon = null, Colour? iconColor = null, Colour? backgroundColor = null,
        ToastPosition position = ToastPosition.Top, float duration = 2, ToastAction? action = null)
    {
        ToastText.Text = message;
        if (action is { } offered && ActionButton is { } button)
            ShowAction(offered, button);
        if (icon is not null)
        {
            ToastIcon.Shape = icon;
            ToastIcon.Colour = iconColor ?? ToastIcon.Colour;
        }

        if (backgroundColor is { } background)
            ToastBackground?.Colour = background;
        SetPosition(position);
        Animator.Appear(() =>
        {
            // The toast was pressed while it was still appearing.
            if (_isTapped)
                OnDismissButtonTap();
        });
        StartRoutine(DisappearAfter(duration));
    }

    /// <summary>Closes the toast at once, or when it has appeared.</summary>
    public void PointerClick(PointerEvent pointer)
    {
        _isTapped = true;
        if (!Animator.IsAnimating)
            OnDismissButtonTap();
    }

    public void OnDismissButtonTap() => StartRoutine(DisappearAfter(0));

    /// <summary>Hides the toast when the page is left.</summary>
    public void HideOnPageLeft() => PopupManager.Instance?.OnPageLeft.AddListener(Hide);

    protected override void DestroyStep() => PopupManager.Instance?.OnPageLeft.RemoveListener(Hide);

    /// <summary>Fades the toast out where it is, instead of sliding it back.</summary>
    public void Hide() => FadeAnimator?.Disappear(Object.Destroy);

    private void ShowAction(ToastAction action, SimpleButton button)
    {
        button.Text = button.Object.Name = action.Title;
        button.OnClick.AddListener(() =>
        {
            button.Disabled = true;
            action.Clicked();
            OnDismissButtonTap();
        });
        button.Object.Active = true;
    }

    private IEnumerator<Wait> DisappearAfter(float duration)
    {
        yield return Wait.Seconds(duration);
        Animator.Disappear(Object.Destroy);
    }

    private void SetPosition(ToastPosition position)
    {
        // The direction is that of the nearest edge, from which the toast comes: 1 is up.
        var (anchor, direction) = position switch
        {
            ToastPosition.Top => (1f, 1),
            ToastPosition.Center => (0.5f, 0),
            ToastPosition.Bottom => (0f, -1),
            _ => throw new ArgumentException($"A toast has no position {position}.", nameof(position)),
        };
        Rect.AnchorMin = new(0, anchor);
        Rect.AnchorMax = new(1, anchor);
        Rect.Pivot = new(0.5f);
        // The height depends on the message.
        Stage.Running.Layout.ForceUpdate(Object);
        Rect.Position = Rect.Position with { Y = -direction * Rect.Height / 2 };
        AnimationConfiguration.Props[0] = AnimationConfiguration.Props[0] with
        {
            AnimatedProperty = direction == 0 ? PropertyType.Opacity : PropertyType.AnchorY,
            Offset = direction * 2 * ToastContainer.Height,
        };
    }
}
