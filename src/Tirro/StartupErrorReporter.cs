using System.Data.Common;
using Backend;

namespace Tirro;

/// <summary>Explains to the user why the program can't start, and what they can do.</summary>
internal static class StartupErrorReporter
{
    private const string Title = "Tirro can't start";

    public static void Show(Exception error)
    {
        var message = Explain(error);
        // Shown in both places, since a program that was started by its icon has no terminal.
        Console.Error.WriteLine(IsDamagedInstallation(error) ? $"{message}\n\n{error}" : message);
        try
        {
            DesktopHost.ShowErrorBox(Title, message);
        }
        catch (DllNotFoundException)
        {
            // SDL, which shows the box, can't be loaded.
            DesktopHost.NotifyWithoutWindow("Tirro", Title, message);
        }
    }

    private static string Explain(Exception error) => error switch
    {
        NoScreenException => "Tirro needs a screen to open its window on, and finds none here.",
        TimeoutException =>
            "Tirro is running already, here or on another computer.\nEnd it there, or restart that computer.",
        CloudException => error.Message,
        NoOpenSslException =>
            "Tirro needs OpenSSL, which this system lacks.\nInstall its package libssl3, openssl-libs or openssl.",
        _ when IsDamagedInstallation(error) => "Tirro is damaged. Please install it again.",
        DllNotFoundException or TypeInitializationException =>
            "Tirro needs a newer Linux, such as Ubuntu 22.04, Debian 12 or Fedora 36.",
        _ => $"Tirro needs a folder for your progress.\nIs the disk full, or the folder locked?\n\n{error.Message}",
    };

    /// <summary>Whether the error means that a file of the program itself is missing or damaged.</summary>
    private static bool IsDamagedInstallation(Exception error) => error switch
    {
        NoScreenException or NoOpenSslException or TimeoutException or CloudException or DbException
            or UnauthorizedAccessException => false,
        FileNotFoundException or DirectoryNotFoundException => error.Message.Contains(AppContext.BaseDirectory),
        // Libraries that need a newer system name the version of its C library.
        _ => error is not IOException && !error.ToString().Contains("GLIBC_"),
    };
}
