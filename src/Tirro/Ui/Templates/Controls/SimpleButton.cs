/*
 * Wraps a Button with the looks of its states: a slight shrinking while pressed, and other colours
 * while disabled. WakeStep connects to the Button on the same object, whose clicks then raise
 * OnClick and whose state changes reach ShowState. Disabled is the source of truth for both
 * interactivity and colours, which Recolour applies to the listed graphics and, if asked, to the
 * label.
 */
using Tirro.UI;

namespace Orvo.UI.Visual;

/// The push button of every screen: gives way under the finger, and is grey while it can't be used.
public sealed class SimpleButton : BasicUIComponent
{
    private const float PressedScale = 0.95f;
    private const float FeedbackDuration = 0.1f;

    private readonly Action<ControlState> _showState;
    private bool _disabled;
    private Button? _button;

    public SimpleButton() => _showState = ShowState;

    /// What moves under the finger; without one, the button's own object.
    public SceneObject? ButtonObject { get; set; }

    public TextLabel? Label { get; set; }

    public List<Graphic> GraphicElements { get; set; } = [];

    /// <summary>
    /// Setting one of these colours repaints nothing; it shows at the next Recolour, on enabling or
    /// when Disabled is set.
    /// </summary>
    public Colour DisabledColor { get; set; } = Looks.Colour("action-disabled");

    public Colour EnabledColor { get; set; } = Looks.Colour("action-primary");

    /// <summary>
    /// While false, the label keeps its own colour in both states.
    /// </summary>
    public bool ControlTextColor { get; set; }

    public Colour DisabledTextColor { get; set; } = Looks.Colour("text-secondary");

    public Colour EnabledTextColor { get; set; } = Colour.White;

    public SceneEvent OnClick { get; init; } = new();

    /// <summary>
    /// Without a label, reading gives null and writing does nothing. A null text empties the label.
    /// </summary>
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
            // Before WakeStep there is no button yet, so the value is only stored for it, and
            // WakeStep passes it on.
            _disabled = value;
            _button?.Interactable = !value;
            Recolour(FeedbackDuration);
        }
    }

    protected override void WakeStep()
    {
        _button = Object.Require<Button>();
        _button.Interactable = !_disabled;
        _button.Clicked.AddListener(OnClick.Raise);
        _button.StateChanged.AddListener(_showState);
    }

    protected override void EnableStep()
    {
        // Zero seconds sets the colours at once, so that the button doesn't fade in from a stale
        // state when it appears.
        Recolour(0);
        base.EnableStep();
    }

    private void ShowState(ControlState state)
    {
        var rect = (ButtonObject ?? Object).Rect;
        // A quick tap releases before the shrinking ends; without this, both tweens would drive
        // the scale at once.
        Stage.Running.Tweens.Kill(rect);
        rect.TweenScale(state == ControlState.Pressed ? PressedScale : 1, FeedbackDuration);
    }

    private void Recolour(float seconds)
    {
        foreach (var graphic in GraphicElements)
            Paint(graphic, _disabled ? DisabledColor : EnabledColor, seconds);
        if (ControlTextColor && Label is not null)
            Paint(Label, _disabled ? DisabledTextColor : EnabledTextColor, seconds);
    }

    private static void Paint(Graphic graphic, Colour colour, float seconds)
    {
        // Needed for the direct assignment too, since a fade still running would overwrite the
        // colour in the next frames.
        Stage.Running.Tweens.Kill(graphic);
        if (seconds > 0)
            graphic.TweenColour(colour, seconds);
        else
            graphic.Colour = colour;
    }
}
