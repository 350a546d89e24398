namespace Orvo.Persistence;

/// <summary>Stores a member of a model record under a key. For members that are declared as an interface, give the type
/// to read.</summary>
[AttributeUsage(AttributeTargets.Property | AttributeTargets.Field, AllowMultiple = true)]
public sealed class PersistAttribute(
    PersistencePolicy policy, string attributeKey, Type? reifyType = null, bool splitSubKeys = false) : Attribute
{
    public PersistencePolicy Policy => policy;

    public string AttributeKey => attributeKey;

    public Type? ReifyType => reifyType;

    /// <summary>Whether each entry of a map is stored under a key of its own.</summary>
    public bool SplitSubKeys => splitSubKeys;
}
