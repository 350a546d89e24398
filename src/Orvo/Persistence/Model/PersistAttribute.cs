namespace Orvo.Persistence;

/// Keeps a member of a model record under a key. A type to read back serves members that are declared as an interface.
[AttributeUsage(AttributeTargets.Property | AttributeTargets.Field, AllowMultiple = true)]
public sealed class PersistAttribute(
    PersistencePolicy policy, string attributeKey, Type? reifyType = null, bool splitSubKeys = false) : Attribute
{
    public PersistencePolicy Policy => policy;

    public string AttributeKey => attributeKey;

    public Type? ReifyType => reifyType;

    /// Every changed entry of a map is written under a key of its own.
    public bool SplitSubKeys => splitSubKeys;
}
