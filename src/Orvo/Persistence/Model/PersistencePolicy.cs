namespace Orvo.Persistence;

/// <summary>Where a member of the model is stored.</summary>
[Flags]
public enum PersistencePolicy
{
    None = 0,

    /// <summary>In the preferences of this device.</summary>
    Device = 1,

    /// <summary>In the learner's profile, which all their devices share.</summary>
    UserProfile = 2,

    /// <summary>In the cloud, but outside the profile. No store supports this.</summary>
    Cloud = 4,

    /// <summary>In encrypted form. No store supports this.</summary>
    Encrypted = 256,
}
