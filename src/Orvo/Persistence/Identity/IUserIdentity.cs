namespace Orvo.Core;

/// <summary>Identifies a learner: the account's id, mail address and name.</summary>
public interface IUserIdentity : IEquatable<IUserIdentity>
{
    string? Uid { get; }

    /// <summary>An id that can be shown to others, because it doesn't reveal the uid.</summary>
    string CommonUserId { get; }

    string? Email { get; }
    string? DisplayName { get; }
    /// <summary>Whether the account has a mail address. A guest's has none.</summary>
    bool IsRegistered { get; }

    /// <summary>Whether the account was created at this sign-in.</summary>
    bool IsNew { get; }
}
