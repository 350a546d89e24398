/*
 * Holds a learner's identity in settable properties, derives CommonUserId and IsRegistered from
 * them, and compares identities by value.
 */
using Orvo.Core.Extensions;

namespace Orvo.Core;

public sealed class UserIdentity : BasicObject, IUserIdentity
{
    private string? _uid;

    public string? Uid
    {
        get => _uid;
        set
        {
            _uid = value;
            // Updated with each new uid, so the two can't diverge; without a uid it is "", not a
            // hash.
            CommonUserId = string.IsNullOrEmpty(value) ? "" : value.HashMD5();
        }
    }

    public string CommonUserId { get; private set; } = "";

    public string? Email { get; set; }

    public string? DisplayName { get; set; }

    public bool IsRegistered => !string.IsNullOrEmpty(Email);

    public bool IsNew { get; set; }

    /// <summary>
    /// Null equals "", since UserIdentityConnector stores a missing uid or address as "". IsNew
    /// isn't compared.
    /// </summary>
    public bool Equals(IUserIdentity? other) =>
        other is not null && (ReferenceEquals(other, this) ||
            ((Uid ?? "") == (other.Uid ?? "") && (Email ?? "") == (other.Email ?? "")
                && (DisplayName ?? "") == (other.DisplayName ?? "")));

    public override bool Equals(object? obj) => Equals(obj as IUserIdentity);

    /// <summary>
    /// Omits DisplayName, yet equal identities still get equal hashes. Changing Uid or Email
    /// changes the hash, so don't do that to a dictionary key.
    /// </summary>
    public override int GetHashCode() => (Uid ?? "").GetHashCode() ^ (Email ?? "").GetHashCode();

    public override string ToString() =>
        $"[UserIdentity: DisplayName={DisplayName} Email={Email ?? "NULL"}, Uid={Uid ?? "NULL"}, " +
        $"IsRegistered={IsRegistered}, CommonUserId={CommonUserId}, NewUser={IsNew}]";
}
