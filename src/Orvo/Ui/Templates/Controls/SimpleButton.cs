namespace Orvo.UI.Visual;

/// <summary>The push button of every screen: gives way under the finger, and is grey while it can't be used.</summary>
public class SimpleButton : BasicUIComponent, IPointerDown, IPointerUp
{
    private const float PressedScale = 0.95f;
    private const float FeedbackDuration = 0.1f;

    private bool _disabled;
    private bool _isCancelled;
    private Button? _button;
    private PointerEvent? _pointer;

    /// <summary>What moves under the finger; without one, the button's own object.</summary>
    public SceneObject? ButtonObject { get; set; }

    public TextLabel? Label { get; set; }

    public List<Graphic> GraphicElements { get; set; } = [];

    public Colour DisabledColor { get; set; } = Theme.Colour("action-disabled");

    public Colour EnabledColor { get; set; } = Theme.Colour("action-primary");

    public bool ControlTextColor { get; set; }

    public Colour DisabledTextColor { get; set; } = Theme.Colour("text-secondary");

    public Colour EnabledTextColor { get; set; } = Colour.White;

    /// <summary>Hears the text's colour whenever it is set, for what else is written on the button.</summary>
    public EngineEventWithColor SetTextColor { get; init; } = new();

    /// <summary>How far the pointer may stray, in logical pixels, before the press no longer counts.</summary>
    public float AutoCancelDistance { get; set; } = 50;

    /// <summary>Whoever is above the button hears of presses on it, too. Drags reach them in any case.</summary>
    public bool PropagateEvents { get; set; }

    public SceneEvent OnClick { get; init; } = new();

    public string? Text
    {
        get => Label?.Text;
        set => Label?.Text = value ?? "";
    }

    public bool Disabled
    {
        get => _disabled;
        set
        {
            _disabled = value;
            _button?.Interactable = !value;
            UpdateGraphicColor(FeedbackDuration);
        }
    }

    /// <summary>Gives way as under a finger, for whoever presses it in a learner's place.</summary>
    public void OnPress() => Scale(PressedScale);

    public void OnRelease(bool cancel)
    {
        Scale(1);
        if (!cancel)
            OnClick.Raise();
    }

    public void PointerDown(PointerEvent pointer)
    {
        _pointer = pointer;
        _isCancelled = false;
        if (PropagateEvents && !_disabled)
            PointerInput.Bubble<IPointerDown>(Object, pointer, static (handler, sent) => handler.PointerDown(sent));
    }

    /// <summary>A release that somebody has used already is no click, and whoever hears of this one later finds it
    /// used.</summary>
    public void PointerUp(PointerEvent pointer)
    {
        if (_disabled)
            return;
        _isCancelled |= pointer.Handled;
        pointer.Handled = true;
        if (PropagateEvents)
            PointerInput.Bubble<IPointerUp>(Object, pointer, static (handler, sent) => handler.PointerUp(sent));
    }

    protected override void WakeStep()
    {
        _button = Object.Require<Button>();
        _button.Interactable = !_disabled;
        _button.Clicked.AddListener(Click);
        _button.StateChanged.AddListener(ShowState);
    }

    protected override void EnableStep()
    {
        UpdateGraphicColor(0);
        base.EnableStep();
    }

    protected override void UpdateStep()
    {
        if (_pointer is not { Pressed: not null } pointer || _isCancelled || pointer.IsPressedElsewhere(Object)
            || !IsBeyondCancelDistance(pointer))
        {
            return;
        }

        _isCancelled = true;
        Scale(1);
    }

    protected virtual void UpdateGraphicColor(float seconds)
    {
        foreach (var graphic in GraphicElements)
            Paint(graphic, _disabled ? DisabledColor : EnabledColor, seconds);
        if (!ControlTextColor)
            return;
        var colour = _disabled ? DisabledTextColor : EnabledTextColor;
        SetTextColor.Raise(colour);
        if (Label is not null)
            Paint(Label, colour, seconds);
    }

    /// <summary>The keyboard has no pointer that could have strayed, and what a released one did before is
    /// over.</summary>
    private void Click()
    {
        var counts = _pointer is not { Pressed: not null } pointer || !_isCancelled && !IsBeyondCancelDistance(pointer);
        _pointer = null;
        _isCancelled = false;
        if (counts)
            OnClick.Raise();
    }

    private bool IsBeyondCancelDistance(PointerEvent pointer) =>
        Vector2.Distance(pointer.Position, pointer.PressPosition) > AutoCancelDistance * Stage.Running.Surface.Density;

    private void ShowState(ControlState state) =>
        Scale(state == ControlState.Pressed && !_isCancelled ? PressedScale : 1);

    private void Scale(float scale)
    {
        var rect = (ButtonObject ?? Object).Rect;
        rect.ScalesAboutMiddle = true;
        rect.TweenScale(scale, FeedbackDuration);
    }

    private static void Paint(Graphic graphic, Colour colour, float seconds)
    {
        Stage.Running.Tweens.Kill(graphic);
        if (seconds > 0)
            graphic.TweenColour(colour, seconds);
        else
            graphic.Colour = colour;
    }
}
