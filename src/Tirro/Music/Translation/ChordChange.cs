namespace Modules.Content.Music;

/// From one chord to the next.
public readonly record struct ChordChange(string Source, string Target)
{
    public override string ToString() => $"({Source}, {Target})";
}
