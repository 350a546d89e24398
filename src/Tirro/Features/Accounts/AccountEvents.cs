using Orvo.Remoting.Analytics;

namespace Tirro.Events.Accounts;

internal enum CredentialProvider
{
    None,
    EmailPassword,
    Google,
    Apple,
}

internal enum AccountAction
{
    Select,
    Credentials,
    Success,
    Failure,
}

internal enum AccountActionType
{
    FederatedLogin,
    EmailLogin,
    EmailSignup,
    LogOut,
    DeleteAccount,
}

internal sealed class AccountEvent : ITypedEvent
{
    public CredentialProvider Provider;

    [AppendToEventName("_{0}")]
    public AccountAction Phase;

    public AccountActionType Type;
}

internal sealed class AccountErrorEvent : ITypedEvent
{
    [Mixin]
    public AccountEvent EventData = new();

    public int? ErrorCode;
    public string? ErrorMessage;
}
