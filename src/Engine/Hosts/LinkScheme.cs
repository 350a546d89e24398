using System.ComponentModel;
using System.Diagnostics;
using System.Runtime.Versioning;
using System.Text.RegularExpressions;
using Microsoft.Win32;

namespace Engine;

/// <summary>Links of the application's own kind open it, from a mail or a browser. The system has to be told by whom;
/// macOS reads it in the application's bundle.</summary>
public static class LinkScheme
{
    /// <summary>Once for each place that the program is started from.</summary>
    public static void Claim(string scheme, string name)
    {
        // Whoever starts it by another program has not installed it.
        if (Environment.ProcessPath is not { } program || Path.GetFileNameWithoutExtension(program) == "dotnet")
            return;
        try
        {
            if (OperatingSystem.IsWindows())
                ClaimInRegistry(scheme, name, program);
            else if (OperatingSystem.IsLinux())
                ClaimOnDesktop(scheme, name, program);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or Win32Exception)
        {
            Log.Warning($"[Host] This desktop is not told who opens {scheme} links: {error.Message}");
        }
    }

    [SupportedOSPlatform("windows")]
    private static void ClaimInRegistry(string scheme, string name, string program)
    {
        var kind = $@"HKEY_CURRENT_USER\Software\Classes\{scheme}";
        var (command, opened) = ($@"{kind}\shell\open\command", $"\"{program}\" \"%1\"");
        if (opened.Equals(Registry.GetValue(command, null, null)))
            return;
        Registry.SetValue(kind, null, $"URL:{name}");
        Registry.SetValue(kind, "URL Protocol", "");
        Registry.SetValue(command, null, opened);
    }

    private static void ClaimOnDesktop(string scheme, string name, string program)
    {
        var folder = Path.Combine(
            Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData), "applications");
        var file = $"{scheme}-links.desktop";
        var entry = $"""
            [Desktop Entry]
            Type=Application
            Name={name}
            Exec={Quote(program)} %u
            MimeType=x-scheme-handler/{scheme};
            NoDisplay=true

            """;
        if (DeviceFile.Read(folder, file) == entry)
            return;
        Directory.CreateDirectory(folder);
        DeviceFile.Write(folder, file, entry);
        using var process = Process.Start("xdg-mime", ["default", file, $"x-scheme-handler/{scheme}"]);
    }

    /// <summary>Some signs keep a meaning between quotes, and a backslash is written twice anywhere in such an
    /// entry.</summary>
    private static string Quote(string path) =>
        $"\"{Regex.Replace(path, """[\\"`$]""", @"\$0").Replace(@"\", @"\\").Replace("%", "%%")}\"";
}
