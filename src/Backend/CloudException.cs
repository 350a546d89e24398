namespace Backend;

/// A call that the cloud refused or could not answer. The code tells programs why, the message people.
public class CloudException(CloudError code, string message) : Exception(message)
{
    public CloudError Code => code;
}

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

    /// The credential belongs to another account already.
    CredentialInUse = 10,
    WeakPassword = 11,
    NeedsRecentSignIn = 12,
    TooManyRequests = 13,
    NotAvailable = 14,
}
