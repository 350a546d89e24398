namespace Tirro.EarTraining;

/// <summary>An option to choose. Its elements define how it looks in each state.</summary>
internal sealed class ChoiceButton : Behaviour
{
    private readonly List<ElementStyle> _elementStyles = [];
    private StateEnum _state;

    /// <summary>Whether the option is selected, and in a quiz, whether it is the right one.</summary>
    internal enum StateEnum
    {
        Unselected,
        Selected,
        Correct,
        Incorrect,

        /// <summary>The right option, shown after the learner has chosen another one.</summary>
        CorrectUnselected,

        /// <summary>A wrong option that the learner hasn't chosen.</summary>
        IncorrectUnselected,
    }

    /// <summary>How an element looks in a state: whether it is visible, and its colour.</summary>
    internal readonly record struct ElementStyle(
        StateEnum State, SceneObject Element, bool Active, Colour? Color = null);

    public IReadOnlyList<ElementStyle> ElementStyles { get => _elementStyles; init => _elementStyles.AddRange(value); }

    /// <summary>The initial state.</summary>
    public StateEnum DefaultState { get; init; }

    /// <summary>Whether only one of the options can be chosen.</summary>
    public bool IsRadio { get; init; }

    /// <summary>Whether the option shows at once if it is the right one.</summary>
    public bool IsQuiz { get; init; }

    public bool IsCorrect { get; set; }

    public bool IsInteractive { get; set; } = true;

    /// <summary>Whether an element has a style for the initial state. If not, the elements stay as they were
    /// built.</summary>
    public bool DefaultStyleDefined => _elementStyles.Exists(style => style.State == DefaultState);

    public SceneEvent<StateEnum> OnStateChanged { get; init; } = [];

    public SceneEvent OnClickEvent { get; init; } = [];

    public StateEnum State
    {
        get => _state;
        set
        {
            if (!DefaultStyleDefined)
                ReadDefaultStateStyle();
            _state = value;
            // Elements without a style for this state look like unselected ones.
            UpdateElements(StateEnum.Unselected);
            UpdateElements(value);
            if (value is StateEnum.Selected or StateEnum.Correct or StateEnum.Incorrect)
                UpdateRadioGroup();
            OnStateChanged.Raise(value);
        }
    }

    public void OnClick()
    {
        if (!IsInteractive)
            return;
        if (IsQuiz)
            State = IsCorrect ? StateEnum.Correct : StateEnum.Incorrect;
        else
            State = IsRadio || State != StateEnum.Selected ? StateEnum.Selected : StateEnum.Unselected;
        OnClickEvent.Raise();
    }

    protected override void WakeStep()
    {
        Object.GetOrAdd<Button>().Clicked.AddListener(OnClick);
        State = DefaultState;
    }

    /// <summary>Stores the present look of the elements as their style for the initial state.</summary>
    private void ReadDefaultStateStyle() => _elementStyles.AddRange(
    [
        .. _elementStyles.Select(static style => style.Element).Distinct().Select(element => new ElementStyle(
            DefaultState, element, element.Active, element.Get<RoundedImage>()?.Colour)),
    ]);

    private void UpdateElements(StateEnum state)
    {
        foreach (var style in ElementStyles.Where(style => style.State == state))
        {
            style.Element.Active = style.Active;
            if (style.Color is { } colour && style.Element.Get<RoundedImage>() is { } image)
                image.Colour = colour;
        }
    }

    private void UpdateRadioGroup()
    {
        if (!IsRadio)
            return;
        foreach (var other in Object.Parent?.GetAllBelow<ChoiceButton>() ?? [])
        {
            if (other != this && other.IsRadio)
            {
                other.State = !IsQuiz ? StateEnum.Unselected
                    : other.IsCorrect ? StateEnum.CorrectUnselected : StateEnum.IncorrectUnselected;
            }
        }
    }
}

/// <summary>Reports which of the <see cref="ChoiceButton"/>s below its object is selected.</summary>
internal sealed class ChoiceGroup : Behaviour
{
    private readonly List<ChoiceButton> _buttons = [];

    public SceneEvent<int> OnSelectedChanged { get; init; } = [];

    public int GetFirstSelectedIndex() =>
        _buttons.FindIndex(static button => button.State == ChoiceButton.StateEnum.Selected);

    /// <summary>Finds the indices of the options in a state.</summary>
    public int[] SelectButtons(ChoiceButton.StateEnum state) =>
        [.. _buttons.Index().Where(button => button.Item.State == state).Select(static button => button.Index)];

    public ChoiceButton GetButton(int index) => _buttons[index];

    protected override void WakeStep()
    {
        foreach (var button in Object.Children.Select(static child => child.Get<ChoiceButton>()).OfType<ChoiceButton>())
        {
            var index = _buttons.Count;
            _buttons.Add(button);
            button.OnStateChanged.AddListener(_ => OnButtonStateChanged(index, button));
        }
    }

    private void OnButtonStateChanged(int index, ChoiceButton button)
    {
        if (button.State == ChoiceButton.StateEnum.Selected)
            OnSelectedChanged.Raise(index);
    }
}
