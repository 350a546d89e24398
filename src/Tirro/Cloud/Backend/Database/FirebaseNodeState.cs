namespace Tamsil.Firebase;

/// <summary>The content of a node as far as its local copy knows it.</summary>
/// <param name="Synchronized">Whether all of the node has arrived.</param>
/// <param name="Data">The node's children: scalars, and maps of the same kind. Values that were written here may also
/// be lists.</param>
public sealed record FirebaseNodeState(bool Synchronized, IAssocable<string, object?> Data)
{
    public static readonly FirebaseNodeState Empty = new(false, PersistentTrie<string, object?>.Empty());
}
