namespace Backend;

/// The credential belongs to another account, which one can sign in to with it.
public sealed class CredentialInUseException(string message, EmailCredential credential)
    : CloudException(CloudError.CredentialInUse, message)
{
    public EmailCredential Credential => credential;
}
