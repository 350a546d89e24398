/*
 * Sorts failed cloud calls by reason; CloudException carries the code, and only Network makes it
 * count as an outage.
 */
namespace Backend;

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

    /// <summary>The credential belongs to another account already.</summary>
    CredentialInUse = 10,
    WeakPassword = 11,
    ProviderAlreadyLinked = 12,
    TooManyTries = 13,
}
