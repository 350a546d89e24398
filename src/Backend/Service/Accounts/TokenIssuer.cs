namespace Backend;

/// <summary>Issues tokens, which prove to the web services who is signed in on a device, or sign in without a
/// password.</summary>
internal sealed class TokenIssuer(CloudCore cloud, AccountStore accounts, CodeStore codes, Sessions sessions)
{
    private static readonly TimeSpan Lifetime = TimeSpan.FromHours(1);

    /// <summary>Issues a token that expires after an hour, or when the device signs out.</summary>
    public string Issue(Caller caller, CodeKind kind, string uid) =>
        codes.Issue(kind, uid, Lifetime, caller.DeviceToken);

    /// <summary>Issues a sign-in token for a new account, the caller's own, the last one on the caller's device, or one
    /// whose device secret is given. Throws for any other account.</summary>
    public string IssueSignIn(Caller caller, string uid, string deviceSecret)
    {
        var digest = deviceSecret.Length > 0 ? Secrets.Digest(deviceSecret) : null;
        if (uid.Length == 0)
            uid = Secrets.Create(15);
        AccessRules.CheckNotReserved(uid);
        if (accounts.WasDeleted(uid))
            throw new CloudException(CloudError.PermissionDenied, "access_denied: this account was deleted.");
        var account = accounts.Find(uid);
        if (account is not null && uid != caller.Uid &&
            (digest is null || digest != accounts.FindDeviceSecret(uid)) && uid != sessions.FindLastUid(caller))
        {
            throw new CloudException(
                CloudError.PermissionDenied, "access_denied: this account can't be opened from here.");
        }

        if (account is null)
            cloud.DiskQuota.CountAccount(caller);
        accounts.Add(uid, cloud.Now);
        // If the account has a password, its owner may have signed in on somebody else's device.
        if (digest is not null && account is not { HasPassword: true })
            accounts.SetDeviceSecret(uid, digest);
        return Issue(caller, CodeKind.SignIn, uid);
    }
}
