/*
 * Wraps a text field with a title, a validator and a tick that appears while the text matches the
 * given pattern. The validator's two events both lead to Show, which updates IsValid and the tick
 * and then tells the owner through the changed callback.
 */
using Orvo.UI.Visual;
using Tirro.UI;

namespace Tirro.Rewards;

/// A line to type into, which tells whether what stands in it will do.
internal sealed class CheckedField
{
    private readonly TextField _field;
    private readonly SceneObject _tick;

    public CheckedField(string title, string hint, string pattern, Action changed)
    {
        var line = Fields.Text(hint, static _ => { });
        _field = line.Get<TextField>() ?? throw new InvalidOperationException("It is no line to type into.");
        // Starts hidden, in step with IsValid, which is false until the validator reports a match.
        _tick = new("Right", active: false)
        {
            Place.Right(14, 24, 24), new RoundedImage { Radius = Radii.Capsule, Colour = Looks.Colour("icon-success") },
            Parts.Icon("check", Place.Middle(16, 16), "white/default"),
        };
        line.Add(new TextFieldValidator
        {
            InputField = _field, ValidatorRegex = pattern, OnValidInput = { _ => Show(true) },
            OnInvalidInput = { _ => Show(false) },
        });
        // A long text ends before the tick.
        line.Find("Area")?.Rect.OffsetMax = new(-46, 0);
        Object = new(title)
        {
            new VerticalGroup { Spacing = 6, ForceExpand = (true, false) },
            new SceneObject("About") { Parts.Label(title, "Caption 1") }, line.With(_tick),
        };

        void Show(bool isValid)
        {
            (IsValid, _tick.Active) = (isValid, isValid);
            // Called last, so that the owner reads the new IsValid, and after each report, even if
            // the verdict is the same as before.
            changed();
        }
    }

    public SceneObject Object { get; }

    public bool IsValid { get; private set; }

    public string Text
    {
        // Spaces around the text are dropped on reading only; the field itself keeps them.
        get => _field.Text.Trim();
        set => _field.Text = value;
    }
}
