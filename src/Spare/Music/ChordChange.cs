namespace Modules.Content.Music;

/// <summary>A change from one chord to another.</summary>
public readonly record struct ChordChange(string Source, string Target)
{
    public override string ToString() => $"({Source}, {Target})";
}
