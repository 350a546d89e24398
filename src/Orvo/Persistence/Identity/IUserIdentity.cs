namespace Orvo.Core;

/// <summary>The identity of a learner.</summary>
public interface IUserIdentity : IEquatable<IUserIdentity>
{
    string? Uid { get; }

    /// <summary>An id that can be shown to others, because it doesn't reveal the uid.</summary>
    string CommonUserId { get; }

    string? Email { get; }
    string? DisplayName { get; }
    bool IsRegistered { get; }

    /// <summary>Whether the account was created at this sign-in.</summary>
    bool IsNew { get; }
}
