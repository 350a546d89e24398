namespace Engine;

/// <summary>What developers may do by hand; a menu lists it in developer mode.</summary>
public sealed class DeveloperCommands
{
    private readonly List<(string Text, Action Run)> _all = [];

    public IReadOnlyList<(string Text, Action Run)> All => _all;

    public void Add(string text, Action run) => _all.Add((text, run));
}
