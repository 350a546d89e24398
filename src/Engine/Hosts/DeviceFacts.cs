using System.Runtime.InteropServices;

namespace Engine;

/// What is known about the machine. Read once at start; the device class never changes after that.
public sealed record DeviceFacts
{
    /// The shorter side of a tablet, in logical pixels.
    private const int TabletSide = 600;

    public string Platform => "desktop";

    public string Name { get; init; } = Environment.MachineName;

    public string Model { get; init; } = $"{SystemName} {RuntimeInformation.OSArchitecture}";

    public string System { get; init; } = RuntimeInformation.OSDescription;

    public bool IsTablet { get; init; }

    /// In megabytes. The processor draws, so it is the machine's own memory.
    public int GraphicsMemory { get; init; } = (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20);

    /// As a person calls it.
    public static string SystemName =>
        OperatingSystem.IsWindows() ? "Windows" : OperatingSystem.IsMacOS() ? "macOS" : "Linux";

    internal static DeviceFacts Of(Surface surface, bool isTablet = false) =>
        new() { IsTablet = isTablet || Math.Min(surface.Width, surface.Height) / surface.Density >= TabletSide };
}
