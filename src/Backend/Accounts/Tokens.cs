namespace Backend;

/// <summary>What a device proves with that it stands for a user: to the web services, and to sign in without a
/// password.</summary>
internal sealed class Tokens(CloudCore cloud, AccountStore accounts, CodeStore codes, Sessions sessions)
{
    private static readonly TimeSpan Life = TimeSpan.FromHours(1);

    /// <summary>It ends when this device signs out.</summary>
    public string Issue(Caller caller, CodeKind kind, string uid)
    {
        // Whoever asks for ever more of them has only the last one.
        if (!cloud.DiskQuota.CountEntry(caller))
            codes.DeleteAll(uid, kind);
        return codes.Issue(kind, uid, Life, caller.Token);
    }

    /// <summary>For a new uid, one that nobody has, the caller's own, the last one on the caller's device, or one that
    /// comes with the secret of the device that made it. Never for any other account.</summary>
    public string IssueSignIn(Caller caller, string uid, string deviceSecret)
    {
        var digest = deviceSecret.Length > 0 ? Secrets.Digest(deviceSecret) : null;
        if (uid.Length == 0)
            uid = Secrets.New(15);
        Access.CheckFree(uid);
        if (accounts.WasDeleted(uid))
            throw new CloudException(CloudError.PermissionDenied, "access_denied: this account was deleted.");
        var known = accounts.Find(uid);
        if (known is not null && uid != caller.Uid &&
            (digest is null || digest != accounts.DeviceOf(uid)) && uid != sessions.LastUidOn(caller))
            throw new CloudException(
                CloudError.PermissionDenied, "access_denied: this account can't be opened from here.");

        if (known is null)
            cloud.DiskQuota.CountAccount(caller);
        accounts.Add(uid, cloud.Now);
        // An account with a password may be a guest here.
        if (digest is not null && known is not { HasPassword: true })
            accounts.BindDevice(uid, digest);
        return Issue(caller, CodeKind.SignIn, uid);
    }
}
