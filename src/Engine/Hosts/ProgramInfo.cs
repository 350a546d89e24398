using System.Reflection;

namespace Engine;

/// <summary>Describes a program to the host that runs it.</summary>
/// <param name="Name">Title of the window, and name of the program's folders.</param>
/// <param name="Id">Unique id with dots, by which desktops know the program.</param>
public sealed record ProgramInfo(string Name, string Id = "")
{
    /// <summary>The version in three numbers, such as "1.2.3". Determined when it is first read, because that is
    /// slow.</summary>
    public string Version
    {
        get => field ??= Assembly.GetEntryAssembly()?.GetName().Version?.ToString(3) ?? "";
        init;
    }

    /// <summary>A few words that desktops show beside the name.</summary>
    public string Purpose { get; init; } = "";

    /// <summary>Categories in which a desktop lists the program, such as "Education;".</summary>
    public string Categories { get; init; } = "";

    /// <summary>Where the program keeps its files; null for the user's standard folders.</summary>
    public Folders? Folders { get; init; }

    /// <summary>The file that the desktop starts for links and reminders. Null if the desktop shouldn't know this
    /// program.</summary>
    public string? RegisteredFile { get; init; }

    /// <summary>The running program's file. Null if it was started through "dotnet": then it isn't installed.</summary>
    public static string? RunningFile =>
        Path.GetFileNameWithoutExtension(Environment.ProcessPath) == "dotnet" ? null : Environment.ProcessPath;

    /// <summary>The link that has started the program, or empty.</summary>
    public string LaunchLink { get; init; } = "";

    /// <summary>Whether to lay out pages as on a tablet, always wider than high, whatever the window's size.</summary>
    public bool UsesTabletLayout { get; init; }
}
