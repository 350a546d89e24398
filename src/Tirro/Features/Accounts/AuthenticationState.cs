namespace Tirro.Accounts;

/// What the last operation was.
public enum AuthenticationPhase
{
    None,
    Login,
    SignUp,
    LogOut,
    Error,
    ForgotPassword,
    DeleteAccount,
    UpdateEmail,
}

/// How the last operation signed in.
public enum AuthenticationFlow
{
    Anonymous,
    EmailPassword,
    Google,
    Apple,
}

public sealed record AuthenticationState(
    IUserIdentity? CurrentIdentity, string? Username, string? Password, Exception? Error, AuthenticationPhase Phase,
    AuthenticationFlow Flow, bool Pending)
{
    /// None while nobody is signed in, and for accounts that have an address.
    public string? AnonymousUid =>
        CurrentIdentity is { Uid.Length: > 0 } user && string.IsNullOrEmpty(user.Email) ? user.Uid : null;

    public AuthenticationState WithIdentity(IUserIdentity? identity) => this with { CurrentIdentity = identity };

    /// Without the password, for a text ends up in logs.
    public override string ToString() => $"{Phase} by {Flow}{(Pending ? ", pending" : "")}";
}
