using System.Runtime.InteropServices;
using System.Text;
using Microsoft.Win32;

namespace Engine;

/// <summary>Identifies this computer.</summary>
public static unsafe partial class Computer
{
    private static readonly string[] MachineIdFiles = ["/etc/machine-id", "/var/lib/dbus/machine-id"];

    /// <summary>The id that the operating system has given this computer, or null if there is none. It stays when the
    /// computer is renamed, updated or repaired. Computers that were set up from the same disk image have different
    /// ids.</summary>
    public static string? Id
    {
        get
        {
            try
            {
                return OperatingSystem.IsWindows()
                    ? Registry.GetValue(
                        @"HKEY_LOCAL_MACHINE\SOFTWARE\Microsoft\Cryptography", "MachineGuid", null) as string
                    : OperatingSystem.IsMacOS() ? ReadHardwareId() : ReadMachineId();
            }
            catch (Exception error)
            {
                Log.Warning($"[Host] The id of this computer can't be read: {error.Message}");
                return null;
            }
        }
    }

    private static string? ReadMachineId() => MachineIdFiles.Where(File.Exists)
        .Select(static file => File.ReadAllText(file, Encoding.ASCII).Trim())
        // While a system starts for the first time, the file has another text.
        .FirstOrDefault(static id => Guid.TryParseExact(id, "N", out var guid) && guid != Guid.Empty);

    private static string? ReadHardwareId()
    {
        var id = stackalloc byte[16];
        TimeSpec wait = new() { Seconds = 1 };
        return gethostuuid(id, &wait) == 0 ? Convert.ToHexString(new ReadOnlySpan<byte>(id, 16)) : null;
    }

    [LibraryImport("libSystem")]
    private static partial int gethostuuid(byte* id, TimeSpec* wait);

    private struct TimeSpec
    {
        public nint Seconds;
        public nint Nanoseconds;
    }
}
