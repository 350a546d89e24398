using System.Globalization;

namespace Orvo.UI;

/// <summary>Publishes a value as a formatted text.</summary>
public class StringFormatter : StringViewModelComponent
{
    public string FormatString { get; set; } = "{0}";

    public string? DefaultValue { get; set; } = "";

    public void Format(string? a) => Publish(a);

    public void Format(float a) => Publish(a);

    public void Format(int a) => Publish(a);

    public void Format(double a) => Publish(a);

    public virtual void Format(object? a) => Publish(a);

    protected override void WakeStep()
    {
        base.WakeStep();
        SetValue(DefaultValue);
    }

    private void Publish(object? a) =>
        SetValue(a is null ? null : string.Format(CultureInfo.CurrentCulture, FormatString, a));
}
