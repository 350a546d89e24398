namespace Tamsil.Firebase;

/// <summary>What a mirror knows of its node.</summary>
/// <param name="Synchronized">All of the present node has arrived.</param>
/// <param name="Data">The node's children: scalars, and maps of the same kind. What was written here may also hold
/// lists.</param>
public sealed record FirebaseNodeState(bool Synchronized, IAssocable<string, object?> Data)
{
    public static readonly FirebaseNodeState Empty = new(false, PersistentTrie<string, object?>.Empty());
}
