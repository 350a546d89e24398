using System.Reflection;

namespace Engine;

/// What a program tells the host that starts it.
/// <param name="Name">In the window's title, and the name of its folders.</param>
/// <param name="Id">Dotted, unique in the world.</param>
public sealed record ProgramFacts(string Name, string Id = "")
{
    /// "a.b.c". Worked out when somebody asks, for that takes longer than one would think.
    public string Version
    {
        get => field ??= Assembly.GetEntryAssembly()?.GetName().Version?.ToString(3) ?? "";
        init;
    }

    /// Where it keeps its files; without them, in the user's own places.
    public Folders? Folders { get; init; }

    /// The address that has opened it; empty when there was none.
    public string LaunchLink { get; init; } = "";

    /// Shown as on a tablet, always wider than high, whatever the window's size.
    public bool IsTablet { get; init; }
}
