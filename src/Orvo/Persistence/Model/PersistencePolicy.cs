namespace Orvo.Persistence;

/// <summary>Where a member of the model is stored.</summary>
[Flags]
public enum PersistencePolicy
{
    None = 0,
    Device = 1,
    UserProfile = 2,
    Cloud = 4,
    Encrypted = 256,
}
