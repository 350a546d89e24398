using System.ComponentModel;
using System.Diagnostics;
using System.Runtime.Versioning;
using System.Text.RegularExpressions;
using Microsoft.Win32;

namespace Engine;

/// <summary>Registers the program with the desktop: it can be found there, its window has its icon, and links with its
/// scheme open it from a mail or a browser. macOS reads all this from the application's bundle.</summary>
public static partial class DesktopEntry
{
    /// <summary>Registers this program for links with the scheme, unless it is already registered at its current
    /// path.</summary>
    public static void RegisterScheme(ProgramInfo program, string scheme)
    {
        if (program.RegisteredFile is not { } programFile)
            return;
        try
        {
            if (OperatingSystem.IsWindows())
                RegisterOnWindows(scheme, program.Name, programFile);
            else if (OperatingSystem.IsLinux())
                RegisterOnLinux(scheme, program, programFile);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or Win32Exception)
        {
            Log.Warning($"[Host] The program can't be registered for {scheme} links: {error.Message}");
        }
    }

    [SupportedOSPlatform("windows")]
    private static void RegisterOnWindows(string scheme, string name, string programFile)
    {
        var schemeKey = $@"HKEY_CURRENT_USER\Software\Classes\{scheme}";
        var commandKey = $@"{schemeKey}\shell\open\command";
        var commandLine = $"\"{programFile.Replace("%", "%%")}\" \"%1\"";
        if (commandLine.Equals(Registry.GetValue(commandKey, null, null)))
            return;
        Registry.SetValue(schemeKey, null, $"URL:{name}");
        Registry.SetValue(schemeKey, "URL Protocol", "");
        Registry.SetValue(commandKey, null, commandLine);
    }

    private static void RegisterOnLinux(string scheme, ProgramInfo program, string programFile)
    {
        var folder = Path.Combine(
            Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData), "applications");
        // Named like the window's application id, by which the desktop matches them.
        var file = $"{program.Id}.desktop";
        // TryExec hides the entry once the program is deleted. Some desktops look for a program with "%" in its path
        // under the escaped name, with two of them; "env" avoids that. StartupNotify lets programs pass on the right to
        // come to the front, when a link is opened in them.
        var entry = $"""
            [Desktop Entry]
            Type=Application
            Name={program.Name}
            Comment={program.Purpose}
            TryExec={Escape(programFile)}
            Exec={(programFile.Contains('%') ? "env " : "")}{Quote(programFile)} %u
            Icon={Escape(WindowIcon.File)}
            Categories={program.Categories}
            MimeType=x-scheme-handler/{scheme};
            StartupNotify=true
            StartupWMClass={program.Id}

            """;
        const string linksRegistered = "X-LinksRegistered=true\n";
        if (DeviceFile.Read(folder, file) == entry + linksRegistered)
            return;
        Directory.CreateDirectory(folder);
        DeviceFile.Write(folder, file, entry);
        // Throws if the system has no xdg-mime. Each further start tries again, since it may be installed later.
        using var process = Process.Start("xdg-mime", ["default", file, $"x-scheme-handler/{scheme}"]);
        DeviceFile.Write(folder, file, entry + linksRegistered);
    }

    /// <summary>Returns a path for the command of a desktop entry, quoted if it has to be. On desktops that it doesn't
    /// know, xdg-open can't read a quoted path.</summary>
    private static string Quote(string path) => !NeedsQuotes().IsMatch(path)
        ? path.Replace("%", "%%")
        : $"\"{Escape(Regex.Replace(path, """[\\"`$]""", @"\$0")).Replace("%", "%%")}\"";

    [GeneratedRegex("""[\s"'\\><~|&;$*?#()`]""")]
    private static partial Regex NeedsQuotes();

    private static string Escape(string path) => path.Replace(@"\", @"\\");
}
