/*
 * Joins a form field with a validator and passes each verdict on to the owner's callback. The
 * owner reads IsValid and Text from there, and FocusInvalidOnEnter takes the same fields to guide
 * the cursor.
 */
using Orvo.UI.Visual;
using Tirro.UI;

namespace Tirro.Levels;

/// <summary>A text field that checks its text against a pattern.</summary>
internal sealed class ValidatedField
{
    private readonly FormField _field;

    /// <param name="maxLength">The maximum number of characters.</param>
    public ValidatedField(string title, string hint, string pattern, Action changed, int maxLength = int.MaxValue)
    {
        _field = new(title, hint);
        _field.Input.MaxCharacters = maxLength;
        _field.Object.Add(new TextFieldValidator
        {
            InputField = _field.Input, ValidatorRegex = pattern, OnValidInput = { _ => Show(true) },
            OnInvalidInput = { _ => Show(false) },
        });

        void Show(bool isValid)
        {
            // The verdict is stored before the callback runs, because the callback reads IsValid.
            _field.IsValid = isValid;
            changed();
        }
    }

    public SceneObject Object => _field.Object;

    public bool IsValid => _field.IsValid;

    public string Text
    {
        // Trims on reading alone, so the input itself keeps its outer spaces.
        get => _field.Input.Text.Trim();
        set => _field.Input.Text = value;
    }

    /// <summary>Makes Enter move the cursor to the first invalid field.</summary>
    public sealed class FocusInvalidOnEnter(params IReadOnlyList<ValidatedField> fields) : Behaviour
    {
        protected override void UpdateStep()
        {
            // The order of the fields decides which is first. If all are valid, Enter does nothing
            // here.
            if (Stage.Running.Keys.IsPressed(Key.Enter))
                fields.FirstOrDefault(static field => !field.IsValid)?._field.Input.Activate();
        }
    }
}
