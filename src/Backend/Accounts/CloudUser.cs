namespace Backend;

/// Somebody who is signed in, as the cloud knows them.
public sealed record CloudUser(
    string Uid, string? Email, string? DisplayName, bool IsEmailVerified, long CreatedMilliseconds,
    long LastSignInMilliseconds, bool HasPassword)
{
    public IReadOnlyList<string> Providers => HasPassword ? ["password"] : [];
}
