namespace Orvo.Core;

public static class KeyValueChange
{
    /// Stands in the place of the value of a removed key. It is recognised by identity.
    public static readonly object Deleted = default(Marker);

    public enum Marker;
}
