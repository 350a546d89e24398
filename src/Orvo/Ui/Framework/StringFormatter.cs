/*
 * Each Format overload goes through Publish, which fills FormatString by the rules of the current
 * culture and hands the text to SetValue. Waking publishes DefaultValue as it is, without the
 * format.
 */
using System.Globalization;

namespace Orvo.UI;

/// <summary>Formats the values that it is given, and passes the text on to its observers.</summary>
public class StringFormatter : StringViewModelComponent
{
    public string FormatString { get; set; } = "{0}";

    public string? DefaultValue { get; set; } = "";

    public void Format(string? value) => Publish(value);

    public void Format(float value) => Publish(value);

    public void Format(int value) => Publish(value);

    public void Format(double value) => Publish(value);

    public virtual void Format(object? value) => Publish(value);

    protected override void WakeStep()
    {
        base.WakeStep();
        SetValue(DefaultValue);
    }

    /// <summary>
    /// Null bypasses FormatString and is published as null, not as empty text.
    /// </summary>
    private void Publish(object? value) =>
        SetValue(value is null ? null : string.Format(CultureInfo.CurrentCulture, FormatString, value));
}
