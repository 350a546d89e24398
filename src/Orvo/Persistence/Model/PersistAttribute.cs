namespace Orvo.Persistence;

/// <summary>Stores a member of a model record under a key.</summary>
[AttributeUsage(AttributeTargets.Property | AttributeTargets.Field, AllowMultiple = true)]
public sealed class PersistAttribute(
    PersistencePolicy policy, string attributeKey, Type? reifyType = null, bool splitSubKeys = false) : Attribute
{
    public PersistencePolicy Policy => policy;

    public string AttributeKey => attributeKey;

    /// <summary>The type that is created when the member is loaded. Null if that is the member's declared
    /// type.</summary>
    public Type? ReifyType => reifyType;

    /// <summary>Whether each entry of a dictionary is stored under a key of its own.</summary>
    public bool SplitSubKeys => splitSubKeys;
}
