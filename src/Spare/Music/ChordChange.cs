namespace Modules.Content.Music;

/// <summary>From one chord to the next.</summary>
public readonly record struct ChordChange(string Source, string Target)
{
    public override string ToString() => $"({Source}, {Target})";
}
