namespace Orvo.UI;

/// <summary>A component whose model is a text.</summary>
public class StringViewModelComponent : ViewModelComponent<string?>
{
    protected override string GetDefaultValue() => "";
}
