using Orvo.Remoting.Analytics;

namespace Tirro.Events.Locale;

/// <summary>Reports the device's language and country.</summary>
internal sealed class DeviceSettings : ITypedEvent
{
    /// <summary>The language and region of numbers and dates, such as "de-CH".</summary>
    public string? Language;
    public string? Country;

    /// <summary>The language of the user interface, such as "German".</summary>
    public string? EngineLang;
}
