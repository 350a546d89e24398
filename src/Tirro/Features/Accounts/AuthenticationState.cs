namespace Tirro.Accounts;

/// <summary>The kind of the last operation.</summary>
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
    /// <summary>The id of an anonymous account, or null if the learner has an address or isn't signed in.</summary>
    public string? AnonymousUid =>
        CurrentIdentity is { Uid.Length: > 0 } user && string.IsNullOrEmpty(user.Email) ? user.Uid : null;

    public AuthenticationState WithIdentity(IUserIdentity? identity) => this with { CurrentIdentity = identity };

    /// <summary>Leaves out the password, for the text may be logged.</summary>
    public override string ToString() => $"{Phase} by {Flow}{(Pending ? ", pending" : "")}";
}
