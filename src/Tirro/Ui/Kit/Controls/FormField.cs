using Orvo.UI.Visual;

namespace Tirro.UI;

/// <summary>A text field with a title above it, and an error message below.</summary>
internal sealed class FormField
{
    /// <summary>The space for the button that shows a password, or for the check mark.</summary>
    private const float VisibilityButtonWidth = 52;

    private readonly SceneObject _field;
    private readonly SceneObject _checkMark;
    private readonly SceneObject _problemRow;
    private readonly TextLabel _problemLabel = Parts.Label("", "Caption 1", "text-error");

    public FormField(
        string title, string hint = "", string? icon = null, FieldContent content = FieldContent.Standard,
        SceneObject? link = null)
    {
        _field = Fields.Text(hint, _ => Problem = "", content: content, icon: icon);
        Input = _field.Get<TextField>() ?? throw new InvalidOperationException("A field has no TextField.");
        IsSecret = content == FieldContent.Password;
        _checkMark = new("Right", active: false)
        {
            Anchored.Right(14, 24, 24),
            new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("icon-success") },
            Parts.Icon("check", Anchored.Middle(16, 16), "white/default"),
        };
        // Long texts end before the icon.
        _field.Find("Area")?.Rect.OffsetMax = new(-(VisibilityButtonWidth - 6), 0);
        _field.Add(IsSecret ? BuildVisibilityButton() : _checkMark);
        _problemRow = new("Problem", active: false)
        {
            new HorizontalGroup { Spacing = 8, Alignment = new(0, 0.5f) },
            Parts.Icon("warning", Anchored.Middle(16, 16), "text-error")
                .With(new LayoutElement { Min = new(16), Preferred = new(16) }),
            new SceneObject("Words") { new LayoutElement { Flexible = new(1, -1) }, _problemLabel },
        };
        SceneObject titleRow = new("About")
        {
            new LayoutElement { Preferred = new(-1, 20) },
            Parts.Text(title, "Caption 1", RectNode.Fill(), vertical: VerticalAlignment.Middle),
        };
        Object = new(title)
        {
            new VerticalGroup { Spacing = 6, ForceExpand = (true, false) }, titleRow, _field, _problemRow,
        };
        // The link is beside the title, but follows the field in the order of the Tab key.
        if (link is not null)
        {
            Object.Add(new SceneObject("Link")
            {
                new LayoutElement { Ignored = true }, Anchored.TopRight(0, 0, 0, 20),
            }.With(link));
        }
    }

    public SceneObject Object { get; }

    public TextField Input { get; }

    /// <summary>Whether the text is hidden, as in a password.</summary>
    public bool IsSecret { get; }

    /// <summary>Whether the text is valid, shown by a check mark unless there is an error message.</summary>
    public bool IsValid
    {
        get;
        set
        {
            field = value;
            _checkMark.Active = value && Problem.Length == 0;
        }
    }

    /// <summary>The error message. It disappears when the learner types.</summary>
    public string Problem
    {
        get => _problemLabel.Text;
        set
        {
            _problemLabel.Text = value;
            _problemRow.Active = value.Length > 0;
            _checkMark.Active = IsValid && value.Length == 0;
            if (_field.Get<RoundedImage>() is { } background)
            {
                (background.Border, background.BorderColour) =
                    value.Length > 0 ? (2, Theme.Colour("text-error")) : (1.5f, Theme.Colour("border-default"));
            }
        }
    }

    /// <summary>Builds the button that shows a hidden text.</summary>
    private SceneObject BuildVisibilityButton()
    {
        var eye = Buttons.Icon("eye", static () => { }, Anchored.Right(4, Buttons.IconSize, Buttons.IconSize));
        return eye.With(new PasswordFieldVisibilityToggle
        {
            InputField = Input, ToggleButton = eye.GetOrAdd<SimpleButton>(),
            ActiveColor = Theme.Colour("text-secondary"), InactiveColor = Theme.Colour("action-primary"),
        });
    }
}
