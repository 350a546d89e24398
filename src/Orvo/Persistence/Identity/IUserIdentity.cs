namespace Orvo.Core;

/// <summary>Who the learner is.</summary>
public interface IUserIdentity : IEquatable<IUserIdentity>
{
    string? Uid { get; }

    /// <summary>Can be shown to others without giving the uid away.</summary>
    string CommonUserId { get; }

    string? Email { get; }
    string? DisplayName { get; }
    bool IsRegistered { get; }

    /// <summary>The account was made at this sign-in.</summary>
    bool IsNew { get; }
}
