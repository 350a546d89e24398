namespace Backend;

/// <summary>The reason for which a call has failed. Servers send the numbers to devices of any version, so they can't
/// change.</summary>
public enum CloudError
{
    Unknown = 1,
    Network = 2,
    PermissionDenied = 3,
    InvalidArgument = 4,
    NotFound = 5,
    Aborted = 6,
    WrongPassword = 7,
    EmailInUse = 8,
    InvalidEmail = 9,

    /// <summary>The credential already belongs to another account.</summary>
    CredentialInUse = 10,
    WeakPassword = 11,
    ProviderAlreadyLinked = 12,
    TooManyTries = 13,
}
