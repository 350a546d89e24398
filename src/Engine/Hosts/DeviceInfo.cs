using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Describes the machine. Whether it counts as a tablet is decided once, at the start.</summary>
public sealed record DeviceInfo
{
    /// <summary>The minimum length of a tablet's shorter side, in logical pixels.</summary>
    private const int MinTabletSide = 600;

    public string Platform => "desktop";

    public string Name { get; init; } = Environment.MachineName;

    public string Model { get => field ??= $"{SystemName} {RuntimeInformation.OSArchitecture}"; init; }

    public string System { get => field ??= RuntimeInformation.OSDescription; init; }

    public bool IsTablet { get; init; }

    /// <summary>The memory for graphics in megabytes. The processor draws, so this is the main memory.</summary>
    public int GraphicsMemory { get; init; } = (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20);

    /// <summary>The name that people use for the operating system.</summary>
    public static string SystemName =>
        OperatingSystem.IsWindows() ? "Windows" : OperatingSystem.IsMacOS() ? "macOS" : "Linux";

    internal static DeviceInfo Of(Surface surface, bool isTablet = false) =>
        new() { IsTablet = isTablet || Math.Min(surface.Width, surface.Height) / surface.Density >= MinTabletSide };
}
