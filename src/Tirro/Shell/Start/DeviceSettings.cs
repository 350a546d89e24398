using Orvo.Remoting.Analytics;

namespace Tirro.Events.Locale;

internal sealed class DeviceSettings : ITypedEvent
{
    public string? Language;
    public string? Country;
    public string? EngineLang;
}
