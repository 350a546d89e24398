using Orvo.UI.Visual;

namespace Tirro.UI;

/// <summary>A text field with a title above it, and an error message below.</summary>
internal sealed class FormField
{
    private const float EyeWidth = 52;

    private readonly SceneObject _line;
    private readonly SceneObject _tick;
    private readonly SceneObject _warning;
    private readonly TextLabel _problem = Parts.Label("", "Caption 1", "text-error");

    public FormField(
        string title, string hint = "", string? icon = null, FieldContent content = FieldContent.Standard,
        SceneObject? link = null)
    {
        _line = Fields.Text(hint, _ => Problem = "", content: content, icon: icon);
        Input = _line.Get<TextField>() ?? throw new InvalidOperationException("It is no line to type into.");
        IsSecret = content == FieldContent.Password;
        _tick = new("Right", active: false)
        {
            Anchored.Right(14, 24, 24), new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("icon-success") },
            Parts.Icon("check", Anchored.Middle(16, 16), "white/default"),
        };
        // Long texts end before the icon.
        _line.Find("Area")?.Rect.OffsetMax = new(-(EyeWidth - 6), 0);
        _line.Add(IsSecret ? Eye() : _tick);
        _warning = new("Problem", active: false)
        {
            new HorizontalGroup { Spacing = 8, Alignment = new(0, 0.5f) },
            Parts.Icon("warning", Anchored.Middle(16, 16), "text-error")
                .With(new LayoutElement { Min = new(16), Preferred = new(16) }),
            new SceneObject("Words") { new LayoutElement { Flexible = new(1, -1) }, _problem },
        };
        SceneObject about = new("About")
        {
            new LayoutElement { Preferred = new(-1, 20) },
            Parts.Text(title, "Caption 1", RectNode.Fill(), vertical: VerticalAlignment.Middle),
        };
        Object = new(title)
        {
            new VerticalGroup { Spacing = 6, ForceExpand = (true, false) }, about, _line, _warning,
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

    /// <summary>Whether the text is valid, shown by a check mark.</summary>
    public bool IsValid
    {
        get;
        set => _tick.Active = field = value;
    }

    /// <summary>The error message. It disappears when the learner types.</summary>
    public string Problem
    {
        get => _problem.Text;
        set
        {
            _problem.Text = value;
            _warning.Active = value.Length > 0;
            if (_line.Get<RoundedImage>() is { } ground)
            {
                (ground.Border, ground.BorderColour) =
                    value.Length > 0 ? (2, Theme.Colour("text-error")) : (1.5f, Theme.Colour("border-default"));
            }
        }
    }

    /// <summary>Builds the button that shows a hidden text.</summary>
    private SceneObject Eye()
    {
        var eye = Buttons.Icon("eye", static () => { }, Anchored.Right(4, Buttons.IconSize, Buttons.IconSize));
        return eye.With(new PasswordFieldVisibilityToggle
        {
            InputField = Input, ToggleButton = eye.Require<SimpleButton>(),
            ActiveColor = Theme.Colour("text-secondary"), InactiveColor = Theme.Colour("action-primary"),
        });
    }
}
