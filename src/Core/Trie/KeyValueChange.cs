namespace Orvo.Core;

public static class KeyValueChange
{
    /// <summary>Stands in the place of the value of a removed key. It is recognised by identity.</summary>
    public static readonly object Deleted = default(Marker);

    public enum Marker;
}
