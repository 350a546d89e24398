namespace Orvo.Persistence;

/// <summary>Keeps a member of a model record under a key. A type to read back serves members that are declared as an
/// interface.</summary>
[AttributeUsage(AttributeTargets.Property | AttributeTargets.Field, AllowMultiple = true)]
public sealed class PersistAttribute(
    PersistencePolicy policy, string attributeKey, Type? reifyType = null, bool splitSubKeys = false) : Attribute
{
    public PersistencePolicy Policy => policy;

    public string AttributeKey => attributeKey;

    public Type? ReifyType => reifyType;

    /// <summary>Every changed entry of a map is written under a key of its own.</summary>
    public bool SplitSubKeys => splitSubKeys;
}
