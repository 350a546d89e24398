namespace Orvo.UI;

public class StringViewModelComponent : ViewModelComponent<string?>
{
    protected override string GetDefaultValue() => "";
}
