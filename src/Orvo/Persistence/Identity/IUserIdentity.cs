namespace Orvo.Core;

/// Who the learner is.
public interface IUserIdentity : IEquatable<IUserIdentity>
{
    string? Uid { get; }

    /// Can be shown to others without giving the uid away.
    string CommonUserId { get; }

    string? Email { get; }
    string? DisplayName { get; }
    bool IsRegistered { get; }

    /// The account was made at this sign-in.
    bool IsNew { get; }
}
