namespace Orvo.UI.Visual;

/// <summary>One can type at once, in place of what stands in the field.</summary>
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
