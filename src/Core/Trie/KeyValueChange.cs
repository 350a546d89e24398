namespace Orvo.Core;

public static class KeyValueChange
{
    /// <summary>Marks a removed key. Compared by reference.</summary>
    public static readonly object Deleted = default(Marker);

    // Has no members. It only gives the object above a type of its own.
    public enum Marker;
}
