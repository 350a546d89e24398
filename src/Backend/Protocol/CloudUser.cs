namespace Backend;

/// <summary>The account of a signed-in user.</summary>
public sealed record CloudUser(
    string Uid, string? Email, string? DisplayName, bool IsEmailVerified, long CreatedMilliseconds,
    long LastSignInMilliseconds, bool HasPassword)
{
    private const long MillisecondsPerDay = 24 * 60 * 60 * 1000;

    public IReadOnlyList<string> Providers => HasPassword ? ["password"] : [];

    /// <summary>Whether the account is more than a day old. All newer accounts share one quota, since a stranger can
    /// create thousands of them.</summary>
    internal bool IsEstablished(long now) => now - CreatedMilliseconds > MillisecondsPerDay;

    internal static CloudUser? FromData(object? data)
    {
        CallData user = new(data);
        return data is null ? null : new(
            user.GetText("uid"), user["email"] as string, user["name"] as string, user["verified"] is true,
            user.GetNumber("created"), user.GetNumber("signedIn"), user["hasPassword"] is true);
    }

    internal object ToData() => CallData.CreateMap(
        ("uid", Uid), ("email", Email), ("name", DisplayName), ("verified", IsEmailVerified),
        ("created", CreatedMilliseconds), ("signedIn", LastSignInMilliseconds), ("hasPassword", HasPassword));
}
