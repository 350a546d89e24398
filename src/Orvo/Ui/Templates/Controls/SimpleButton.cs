namespace Orvo.UI.Visual;

/// <summary>The standard button. It shrinks while it is pressed, and is grey while it is disabled.</summary>
public class SimpleButton : BasicUIComponent, IPointerDown, IPointerUp
{
    private const float PressedScale = 0.95f;
    private const float FeedbackSeconds = 0.1f;

    private bool _disabled;
    private bool _isCancelled;
    private Button? _button;
    private PointerEvent? _pointer;

    /// <summary>The object that shrinks, by default the button's own.</summary>
    public SceneObject? ButtonObject { get; set; }

    public TextLabel? Label { get; set; }

    public List<Graphic> GraphicElements { get; set; } = [];

    public Colour DisabledColor { get; set; } = Theme.Colour("action-disabled");

    public Colour EnabledColor { get; set; } = Theme.Colour("action-primary");

    /// <summary>Whether the colour of the text also depends on the state.</summary>
    public bool ControlTextColor { get; set; }

    public Colour DisabledTextColor { get; set; } = Theme.Colour("text-secondary");

    public Colour EnabledTextColor { get; set; } = Colour.White;

    /// <summary>Raised with the text's colour whenever that is set, for other labels on the button.</summary>
    public EngineEventWithColor SetTextColor { get; init; } = new();

    /// <summary>How far the pointer can move, in logical pixels, before the press is cancelled.</summary>
    public float AutoCancelDistance { get; set; } = 50;

    /// <summary>Whether presses are also passed to the parent objects. Drags always are.</summary>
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
            UpdateGraphicColor(FeedbackSeconds);
        }
    }

    /// <summary>Shows the button as pressed. For code that simulates a press.</summary>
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

    /// <summary>Ends the press and marks the event as handled. If another object has handled it before, it isn't a
    /// click.</summary>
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
        _button = Object.GetOrAdd<Button>();
        _button.Interactable = !_disabled;
        _button.Clicked.AddListener(OnButtonClicked);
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
            SetColour(graphic, _disabled ? DisabledColor : EnabledColor, seconds);
        if (!ControlTextColor)
            return;
        var colour = _disabled ? DisabledTextColor : EnabledTextColor;
        SetTextColor.Raise(colour);
        if (Label is not null)
            SetColour(Label, colour, seconds);
    }

    /// <summary>Raises the click event, unless the pointer's press was cancelled. Presses by a key always
    /// count.</summary>
    private void OnButtonClicked()
    {
        var isClick = _pointer is not { Pressed: not null } pointer
            || (!_isCancelled && !IsBeyondCancelDistance(pointer));
        _pointer = null;
        _isCancelled = false;
        if (isClick)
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
        rect.TweenScale(scale, FeedbackSeconds);
    }

    private static void SetColour(Graphic graphic, Colour colour, float seconds)
    {
        Stage.Running.Tweens.Kill(graphic);
        if (seconds > 0)
            graphic.TweenColour(colour, seconds);
        else
            graphic.Colour = colour;
    }
}
