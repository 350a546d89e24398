using System.Runtime.InteropServices;

namespace Engine;

public sealed class NoOpenSslException() : Exception("OpenSSL isn't installed.");

/// <summary>What the runtime takes from a Linux system. Where that is missing, it ends the process with a line in a
/// terminal, which nobody sees who has clicked on an icon.</summary>
public static unsafe class SystemLibraries
{
    /// <summary>As the runtime looks for it.</summary>
    private static readonly string[] OpenSsl =
        ["libssl.so.3", "libssl.so.1.1", "libssl.so.1.0.2", "libssl.so.1.0.0", "libssl.so.10"];

    /// <summary>How other languages write dates and prices. We get along without, where the runtime hears of it before
    /// anybody asks.</summary>
    public static void DoWithoutLanguages()
    {
        if (!OperatingSystem.IsLinux()
            || !NativeLibrary.TryLoad("libSystem.Globalization.Native", typeof(object).Assembly, null, out var library)
            || !NativeLibrary.TryGetExport(library, "GlobalizationNative_LoadICU", out var load)
            || ((delegate* unmanaged<int>)load)() != 0)
        {
            return;
        }

        AppContext.SetSwitch("System.Globalization.Invariant", true);
        AppContext.SetSwitch("System.Globalization.PredefinedCulturesOnly", false);
    }

    /// <summary>Nothing can be read from a server without it, nor a password be checked.</summary>
    /// <exception cref="NoOpenSslException">It isn't installed.</exception>
    public static void RequireOpenSsl()
    {
        if (OperatingSystem.IsLinux() && !OpenSsl.Any(static name => NativeLibrary.TryLoad(name, out _)))
            throw new NoOpenSslException();
    }
}
