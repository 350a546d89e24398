using System.Reflection;

namespace Engine;

/// <summary>What a program tells the host that starts it.</summary>
/// <param name="Name">In the window's title, and the name of its folders.</param>
/// <param name="Id">Dotted, unique in the world.</param>
public sealed record ProgramFacts(string Name, string Id = "")
{
    /// <summary>"a.b.c". Worked out when somebody asks, for that takes longer than one would think.</summary>
    public string Version
    {
        get => field ??= Assembly.GetEntryAssembly()?.GetName().Version?.ToString(3) ?? "";
        init;
    }

    /// <summary>In a few words, for those who look for it among all their programs.</summary>
    public string Purpose { get; init; } = "";

    /// <summary>Where a desktop lists it, as desktops call them: "Education;".</summary>
    public string Categories { get; init; } = "";

    /// <summary>Where it keeps its files; without them, in the user's own places.</summary>
    public Folders? Folders { get; init; }

    /// <summary>What the desktop may start by itself. None for a device of one's own, of which the desktop shall not
    /// know.</summary>
    public string? File { get; init; }

    /// <summary>None for whoever starts it by another program: they have not installed it.</summary>
    public static string? OwnFile =>
        Path.GetFileNameWithoutExtension(Environment.ProcessPath) == "dotnet" ? null : Environment.ProcessPath;

    /// <summary>The address that has opened it; empty when there was none.</summary>
    public string LaunchLink { get; init; } = "";

    /// <summary>Shown as on a tablet, always wider than high, whatever the window's size.</summary>
    public bool IsTablet { get; init; }
}
