namespace Tirro.Accounts;

/// <summary>The kind of the latest operation.</summary>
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

/// <summary>How the latest operation signed in.</summary>
public enum AuthenticationFlow
{
    Anonymous,
    EmailPassword,
    Google,
    Apple,
}

/// <summary>The signed-in user, what was typed to sign in, and the latest operation.</summary>
public sealed record AuthenticationState(
    IUserIdentity? CurrentIdentity, string? Username, string? Password, Exception? Error, AuthenticationPhase Phase,
    AuthenticationFlow Flow, bool Pending)
{
    /// <summary>The uid of an account without an email address; null for other accounts, and while nobody is signed
    /// in.</summary>
    public string? AnonymousUid =>
        CurrentIdentity is { Uid.Length: > 0 } user && string.IsNullOrEmpty(user.Email) ? user.Uid : null;

    public AuthenticationState WithIdentity(IUserIdentity? identity) => this with { CurrentIdentity = identity };

    /// <summary>Describes the state for the log, without the password.</summary>
    public override string ToString() => $"{Phase} by {Flow}{(Pending ? ", pending" : "")}";
}
