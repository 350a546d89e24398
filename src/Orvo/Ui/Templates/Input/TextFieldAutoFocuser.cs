namespace Orvo.UI.Visual;

/// <summary>Focuses a text field and selects its text, so that the user can type at once.</summary>
public sealed class TextFieldAutoFocuser : Behaviour
{
    protected override void StartStep()
    {
        if (Object.Get<TextField>() is not { } field)
            return;
        field.Activate();
        field.SelectAll();
    }
}
