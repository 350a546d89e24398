namespace Orvo.UI.Visual;

/// <summary>A switch with a sliding circle, which looks different when it is on. It is changed by a click, or by sliding
/// the circle to the other side.</summary>
public sealed class ToggleButton : BasicUIComponent, IAxisDrag, IDragEnd
{
    private const float AnimationSeconds = 0.4f;

    private Vector2 _positionOn;
    private Vector2 _positionOff;
    private bool _isOn;
    private bool _isAwake;

    /// <summary>The pointer that slid the circle last.</summary>
    private PointerEvent? _pointer;

    /// <summary>A part of the switch as it looks in one state: its graphics, each with the colour token of the
    /// theme.</summary>
    public sealed record PartStyle(Group Group, params IReadOnlyList<(Graphic Graphic, string Colour)> Parts);

    public required PartStyle CircleOn { get; set; }
    public required PartStyle CircleOff { get; set; }
    public required PartStyle BackgroundOn { get; set; }
    public required PartStyle BackgroundOff { get; set; }

    /// <summary>The current state. After the switch was created, only <see cref="State"/> can change it.</summary>
    public bool IsOn { get => _isOn; init => _isOn = value; }

    /// <summary>Returns the state of what the switch controls. Called whenever the switch is enabled, which then shows
    /// this state. If null, the switch keeps its own.</summary>
    public Func<bool>? GetInitialState { get; set; }

    public SceneEvent<bool> OnStateChanged { get; init; } = new();

    /// <summary>The current state. Setting it raises the event, but isn't animated.</summary>
    public bool State
    {
        get => _isOn;
        set => SetState(value, animated: false);
    }

    public void SetState(bool isOn, bool animated)
    {
        if (isOn == _isOn)
            return;
        SetStateWithoutInvoke(isOn, animated);
        OnStateChanged.Raise(isOn);
    }

    public void SetStateWithoutInvoke(bool isOn, bool animated)
    {
        if (isOn == _isOn)
            return;
        _isOn = isOn;
        if (_isAwake)
            ShowState(animated ? AnimationSeconds : 0);
    }

    /// <summary>Changes the state, unless the press was cancelled.</summary>
    public void OnRelease(bool cancel)
    {
        if (!cancel)
            SetState(!_isOn, animated: true);
    }

    public bool AcceptsDrag(int axis) => axis == 0;

    /// <summary>Moves the circle with the pointer.</summary>
    public void Drag(PointerEvent pointer)
    {
        _pointer = pointer;
        if (!Object.GetOrAdd<Button>().IsUsable
            || Rect.ToLocal(pointer.Position) - Rect.ToLocal(pointer.PressPosition) is not { } distance)
        {
            return;
        }

        Stage.Running.Tweens.Kill(this, complete: true);
        CircleOn.Group.Rect.Position = CircleOff.Group.Rect.Position =
            Vector2.Clamp((_isOn ? _positionOn : _positionOff) + distance, _positionOff, _positionOn);
    }

    /// <summary>Changes the state if the circle is nearer to the other side.</summary>
    public void DragEnd(PointerEvent pointer)
    {
        var position = CircleOn.Group.Rect.Position;
        var isOn = Vector2.Distance(position, _positionOn) < Vector2.Distance(position, _positionOff);
        ShowState(AnimationSeconds);
        SetState(isOn, animated: true);
    }

    protected override void WakeStep()
    {
        // A slide that ends on the switch is a click, too.
        Object.GetOrAdd<Button>().Clicked.AddListener(() => OnRelease(cancel: _pointer?.Dragged == Object));
        _positionOn = CircleOn.Group.Rect.Position;
        _positionOff = CircleOff.Group.Rect.Position;
        foreach (var part in new[] { CircleOn, CircleOff, BackgroundOn, BackgroundOff })
        {
            foreach (var (graphic, colour) in part.Parts)
                graphic.Colour = ColorStyler.GetColor(colour);
        }

        _isAwake = true;
    }

    protected override void EnableStep()
    {
        base.EnableStep();
        _isOn = GetInitialState?.Invoke() ?? _isOn;
        ShowState(0);
    }

    private void ShowState(float seconds)
    {
        Stage.Running.Tweens.Kill(this);
        foreach (var circle in new[] { CircleOn, CircleOff })
            Run(circle.Group.Rect.TweenPosition(_isOn ? _positionOn : _positionOff, seconds).Ease(Ease.InOutQuad));
        foreach (var (look, isSeen) in new[]
        {
            (CircleOn, _isOn), (BackgroundOn, _isOn), (CircleOff, !_isOn), (BackgroundOff, !_isOn),
        })
        {
            Run(look.Group.TweenAlpha(isSeen ? 1 : 0, seconds));
        }

        void Run(Tween tween)
        {
            tween.OwnedBy(this);
            if (seconds == 0)
                tween.Complete();
        }
    }
}
