namespace Engine;

/// <summary>The commands in the menu of the developer mode.</summary>
public sealed class DeveloperCommands
{
    private readonly List<(string Text, Action Run)> _all = [];

    public IReadOnlyList<(string Text, Action Run)> All => _all;

    public void Add(string text, Action run) => _all.Add((text, run));
}
