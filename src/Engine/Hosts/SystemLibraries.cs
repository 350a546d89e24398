using System.Runtime.InteropServices;
using SDL;

namespace Engine;

/// <summary>Thrown at the start if OpenSSL is missing.</summary>
public sealed class NoOpenSslException() : Exception("OpenSSL isn't installed.");

/// <summary>Checks the libraries that the runtime needs on Linux. If one is missing, the runtime ends the process with
/// a message in the terminal, which users who start the program by its icon never see.</summary>
public static unsafe class SystemLibraries
{
    /// <summary>The file names of OpenSSL that the runtime looks for.</summary>
    private static readonly string[] OpenSslFiles =
        ["libssl.so.3", "libssl.so.1.1", "libssl.so.1.0.2", "libssl.so.1.0.0", "libssl.so.10"];

    /// <summary>Turns off the date and number formats of other languages if ICU, the library that has them, isn't
    /// installed. Has to be called before the runtime first uses a format.</summary>
    public static void AllowMissingIcu()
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

    /// <summary>Throws if OpenSSL is missing: servers can't be reached without it, nor passwords checked.</summary>
    /// <exception cref="NoOpenSslException">It isn't installed.</exception>
    public static void RequireOpenSsl()
    {
        if (!OperatingSystem.IsLinux() || OpenSslFiles.Any(static name => NativeLibrary.TryLoad(name, out _)))
            return;
        if (!NativeLibrary.TryLoad("libssl.so.4", out _))
            throw new NoOpenSslException();
        // The runtime can use this version, but doesn't look for it.
        SDL3.SDL_setenv_unsafe("DOTNET_OPENSSL_VERSION_OVERRIDE", "4", 1);
    }
}
