namespace Tirro.Accounts;

/// <summary>What the last operation was.</summary>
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

/// <summary>How the last operation signed in.</summary>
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
    /// <summary>None while nobody is signed in, and for accounts that have an address.</summary>
    public string? AnonymousUid =>
        CurrentIdentity is { Uid.Length: > 0 } user && string.IsNullOrEmpty(user.Email) ? user.Uid : null;

    public AuthenticationState WithIdentity(IUserIdentity? identity) => this with { CurrentIdentity = identity };

    /// <summary>Without the password, for a text ends up in logs.</summary>
    public override string ToString() => $"{Phase} by {Flow}{(Pending ? ", pending" : "")}";
}
