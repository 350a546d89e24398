namespace Engine;

/// <summary>A choice between several texts. A press opens the list above everything else; choosing, a press outside and
/// the back key close it.</summary>
public sealed class Dropdown : Control, IPointerClick
{
    private readonly List<DropdownRow> _rows = [];
    private SceneObject? _overlay;
    private SceneObject? _frame;
    private IReadOnlyList<string> _options = [];
    private int _value;

    /// <summary>The label that shows the chosen text.</summary>
    public TextLabel? Caption { get; set; }

    /// <summary>The list, which is a child of this object and inactive until it opens.</summary>
    public SceneObject? List { get; set; }

    /// <summary>The parent of the rows. Null for the list itself.</summary>
    public SceneObject? RowParent { get; set; }

    public Template<DropdownRow>? RowTemplate { get; set; }

    /// <summary>Raised with the index of the chosen text.</summary>
    public SceneEvent<int> Changed { get; init; } = [];

    /// <summary>Raised with true when the list opens, and with false when it closes.</summary>
    public SceneEvent<bool> OpenChanged { get; init; } = [];

    public IReadOnlyList<string> Options
    {
        get => _options;
        set
        {
            Close();
            _options = value;
            SetWithoutEvent(_value);
        }
    }

    public bool IsOpen => _overlay is not null;

    /// <summary>The index of the chosen text.</summary>
    public int Value
    {
        get => _value;
        set
        {
            if (SetWithoutEvent(value) && ObjectOrNull is not null)
                Changed.Raise(_value);
        }
    }

    /// <summary>Chooses a text without raising <see cref="Changed"/>. Returns false if it was chosen already.</summary>
    public bool SetWithoutEvent(int value)
    {
        value = Math.Clamp(value, 0, Math.Max(0, _options.Count - 1));
        var isNew = value != _value;
        _value = value;
        ShowCaption();
        return isNew;
    }

    public void PointerClick(PointerEvent pointer) => Open();

    public override bool KeyPressed(KeyPress key)
    {
        if (key is { IsActivation: true, IsRepeat: false })
            Open();
        else if (IsUsable && key is { Key: Key.Up or Key.Down, Alt: false })
            Value += key.Key == Key.Up ? -1 : 1;
        else
            return key.IsActivation;
        return true;
    }

    public void Open()
    {
        if (!IsUsable || IsOpen || List is null || RowTemplate is null || _options.Count == 0)
            return;
        _frame = new SceneObject("Frame") { new RectNode() };
        _overlay = new SceneObject("Open list")
        {
            RectNode.Fill(), new Touchable(), new OutsidePress { Pressed = Close }, _frame,
        };
        Object.Root.Add(_overlay);
        for (var i = 0; i < _options.Count; i++)
        {
            var row = RowTemplate.Make(RowParent ?? List);
            row.Show(this, i);
            _rows.Add(row);
        }

        List.SetParent(_frame);
        List.Active = true;
        PositionList(_frame.Rect, List);
        // The layout may change the list's size. Then it has to be positioned again.
        Stage.Running.Layout.ForceUpdate(_overlay);
        PositionList(_frame.Rect, List);
        Stage.Running.Keys.Focus(_rows[_value]);
        OpenChanged.Raise(true);
    }

    public void Close()
    {
        if (_overlay is null)
            return;
        foreach (var row in _rows)
            row.Object.Destroy();
        _rows.Clear();
        if (List is not null)
        {
            List.Active = false;
            List.SetParent(Object);
        }

        _overlay.Destroy();
        _overlay = _frame = null;
        OpenChanged.Raise(false);
    }

    /// <summary>Called by the row that was pressed.</summary>
    internal void Choose(int value)
    {
        Close();
        Value = value;
        Stage.Running.Keys.Focus(this);
    }

    protected internal override void EnableStep()
    {
        base.EnableStep();
        ShowCaption();
    }

    protected internal override void DisableStep()
    {
        Close();
        base.DisableStep();
    }

    protected internal override void LateStep()
    {
        if (_frame is not null && List is not null)
            PositionList(_frame.Rect, List);
    }

    /// <summary>Puts the list on a frame that lies exactly over the control, above everything else. A list that would
    /// end below the surface is moved up.</summary>
    private void PositionList(RectNode frame, SceneObject list)
    {
        frame.Pivot = Rect.Pivot;
        frame.SizeDelta = Rect.Size;
        frame.SetWorldTransform(Rect.ToWorld);
        var corners = list.Rect.WorldCorners();
        // The list moves up until its lower edge is on the surface, but never beyond the surface's upper edge.
        var lift = Math.Min(-corners[0].Y, Stage.Running.Surface.Height - corners[1].Y);
        if (lift > 0)
            frame.WorldPosition += new Vector2(0, lift);
    }

    private void ShowCaption()
    {
        if (Caption is not null)
            Caption.Text = _value < _options.Count ? _options[_value] : "";
    }

    private sealed class OutsidePress : Component, IPointerDown
    {
        public required Action Pressed { get; init; }

        public void PointerDown(PointerEvent pointer)
        {
            if (pointer.Pressed == Object)
                Pressed();
        }
    }
}
