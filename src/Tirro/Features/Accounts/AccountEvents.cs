using Orvo.Remoting.Analytics;

namespace Tirro.Events.Accounts;

/// <summary>How the learner proves who they are.</summary>
internal enum CredentialProvider
{
    None,
    EmailPassword,
    Google,
    Apple,
}

/// <summary>The phases of an operation on the account.</summary>
internal enum AccountAction
{
    /// <summary>The learner has chosen the operation.</summary>
    Select,

    /// <summary>The learner has sent an email address and a password.</summary>
    Credentials,
    Success,
    Failure,
}

/// <summary>The operations on the account.</summary>
internal enum AccountActionType
{
    FederatedLogin,
    EmailLogin,
    EmailSignup,
    LogOut,
    DeleteAccount,
}

/// <summary>Reports a phase of an operation on the account.</summary>
internal sealed class AccountEvent : ITypedEvent
{
    public CredentialProvider Provider;

    [AppendToEventName("_{0}")]
    public AccountAction Phase;

    public AccountActionType Type;
}

/// <summary>Reports why an operation on the account has failed.</summary>
internal sealed class AccountErrorEvent : ITypedEvent
{
    [Mixin]
    public AccountEvent EventData = new();

    public int? ErrorCode;
    public string? ErrorMessage;
}
